/*
 * Keeps rectangles in a tree of nodes with at most MOST entries, where an inner entry holds the
 * box around a child node. A search goes down only into boxes that touch the wanted area. Adding
 * goes down to one node and comes back up, refreshing boxes and splitting full nodes; deleting
 * dissolves nodes that became too small and adds their entries again. Leaves have level 1 and lie
 * at the same depth, and a parent is one level above its children; insert() relies on this to stop
 * at the right height.
 */
#include "util/rtree/RTree.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>

#include "base/Numbers.h"

RRectangle RRectangle::between(double x1, double y1, double x2, double y2) {
    return {std::min(x1, x2), std::min(y1, y2), std::max(x1, x2), std::max(y1, y2)};
}

bool RRectangle::contains(const RRectangle& other) const {
    return minX <= other.minX && maxX >= other.maxX && minY <= other.minY && maxY >= other.maxY;
}

void RRectangle::add(const RRectangle& other) {
    minX = std::min(minX, other.minX);
    minY = std::min(minY, other.minY);
    maxX = std::max(maxX, other.maxX);
    maxY = std::max(maxY, other.maxY);
}

double RRectangle::enlargement(const RRectangle& other) const {
    return united(other).volume() - volume();
}

RRectangle RRectangle::united(const RRectangle& other) const {
    RRectangle both = *this;
    both.add(other);
    return both;
}

// On each axis, the larger minimum less the smaller maximum is the gap; it is negative if the
// sides overlap and then counts as 0. Gaps of 3 in x and 4 in y give 5.
double RRectangle::distanceToRRectangle(const RRectangle& other) const {
    auto gap = [](double low, double high) { return std::max(0.0, low - high); };
    return std::hypot(gap(std::max(minX, other.minX), std::min(maxX, other.maxX)),
                      gap(std::max(minY, other.minY), std::min(maxY, other.maxY)));
}

// Takes on each axis the side of `other` that lies farther outside this rectangle, so the result
// is 0 if `other` is contained.
double RRectangle::furthestDistance(const RRectangle& other) const {
    auto beyond = [](double low, double high, double at) { return std::max({0.0, low - at, at - high}); };
    return std::hypot(std::max(beyond(minX, maxX, other.minX), beyond(minX, maxX, other.maxX)),
                      std::max(beyond(minY, maxY, other.minY), beyond(minY, maxY, other.maxY)));
}

std::string RRectangle::toString() const {
    auto corner = [](double x, double y) { return "(" + numberText(x) + ", " + numberText(y) + ")"; };
    return corner(minX, minY) + ", " + corner(maxX, maxY);
}

void RTree::Node::add(Entry entry) {
    // The first entry replaces the box: a new node's box is the point (0, 0), which would
    // otherwise stay enclosed.
    if (entries.empty())
        box = entry.box;
    else
        box.add(entry.box);
    entries.push_back(std::move(entry));
}

void RTree::Node::remove(std::size_t slot) {
    // The last entry fills the gap, so its slot number changes. If the last one itself is removed,
    // there is nothing to move.
    if (slot + 1 < entries.size()) entries[slot] = std::move(entries.back());
    entries.pop_back();
    measure();
}

void RTree::Node::measure() {
    // An empty node keeps its old box, which is why getBounds() looks at the entries first.
    if (entries.empty()) return;
    box = entries[0].box;
    for (const Entry& entry : entries) box.add(entry.box);
}

RTree::RTree() : _root(std::make_shared<Node>()) {}

std::optional<RRectangle> RTree::getBounds() const {
    if (_root->entries.empty()) return std::nullopt;
    return _root->box;
}

void RTree::addRRectangle(const RRectangle& rectangle, const std::string& id) {
    insert({rectangle, nullptr, id}, 1);
}

// `level` is 1 for a rectangle. condense() passes higher levels to put a whole subtree back at its
// former height, which keeps the leaves at one depth.
void RTree::insert(Entry entry, int level) {
    std::vector<Step> path;
    std::shared_ptr<Node> node = _root;
    while (node->level != level) {
        std::size_t best = 0;
        double leastGrowth = std::numeric_limits<double>::infinity();
        for (std::size_t slot = 0; slot < node->entries.size(); ++slot) {
            const RRectangle& box = node->entries[slot].box;
            double growth = box.enlargement(entry.box);
            if (growth > leastGrowth) continue;
            // At equal growth the smaller box wins, and at equal areas the earlier slot, so the
            // choice depends only on the order of the entries.
            if (growth == leastGrowth && box.volume() >= node->entries[best].box.volume()) continue;
            leastGrowth = growth;
            best = slot;
        }
        path.push_back({node, best});
        node = node->entries[best].child;
    }
    auto neighbour = place(*node, std::move(entry));
    for (; !path.empty(); path.pop_back()) {
        auto& [parent, slot] = path.back();
        // The child's box may have grown, or shrunk through a split, so it is refreshed before the
        // neighbour is placed: a split of the parent starts from the parent's box.
        parent->entries[slot].box = node->box;
        parent->measure();
        if (neighbour) neighbour = place(*parent, {neighbour->box, neighbour, {}});
        node = parent;
    }
    if (!neighbour) return;
    // The split went up to the root. A new root above both halves is the only way the tree gains
    // height.
    auto root = std::make_shared<Node>();
    root->level = _root->level + 1;
    root->add({neighbour->box, neighbour, {}});
    root->add({_root->box, _root, {}});
    _root = root;
}

std::shared_ptr<RTree::Node> RTree::place(Node& node, Entry entry) {
    if (node.entries.size() == MOST) return split(node, std::move(entry));
    node.add(std::move(entry));
    return nullptr;
}

// Divides the entries of a full node between it and a new one.
struct RTree::Division {
    // Keeps all its slots until closeGaps(); slots of entries that left are gaps until then.
    Node& node;
    Node& other;
    std::array<bool, MOST> here{};  // by slot: the entry stays in `node`
    std::array<bool, MOST> open{};  // by slot: nothing is decided yet
    int count = 0;                  // of entries that stay

    void stay(std::size_t slot) {
        here[slot] = true;
        open[slot] = false;
        // The first entry that stays replaces the old box, which still enclosed the entries that
        // leave.
        node.box = count ? node.box.united(node.entries[slot].box) : node.entries[slot].box;
        ++count;
    }
    void leave(std::size_t slot) {
        open[slot] = false;
        other.add(std::move(node.entries[slot]));
    }
    bool complete() const { return count + int(other.entries.size()) == MOST + 1; }
    void divide();
    void placeNext();
    void closeGaps();
};

void RTree::Division::divide() {
    while (!complete()) {
        // There are 10 + 1 entries to divide. Once one node has 6, the remaining ones must all go
        // to the other, which thus reaches its minimum of 5.
        const bool otherIsFull = int(other.entries.size()) == MOST + 1 - LEAST;
        if (!otherIsFull && count != MOST + 1 - LEAST) {
            placeNext();
            continue;
        }
        for (std::size_t slot = 0; slot < MOST; ++slot)
            if (open[slot]) otherIsFull ? stay(slot) : leave(slot);
    }
    closeGaps();
}

// Places the entry for which the choice matters most in the node that it enlarges less.
void RTree::Division::placeNext() {
    double largest = -std::numeric_limits<double>::infinity();
    std::size_t next = 0;
    bool stays = true;
    for (std::size_t slot = 0; slot < MOST; ++slot) {
        if (!open[slot]) continue;
        double a = node.box.enlargement(node.entries[slot].box);
        double b = other.box.enlargement(node.entries[slot].box);
        // The strict comparison lets the earlier slot win a tie. Growths of 1 and 9 differ by 8
        // and go before 4 and 5, where the choice matters little.
        if (!(std::abs(a - b) > largest)) continue;
        largest = std::abs(a - b);
        next = slot;
        if (a != b)
            stays = a < b;
        else if (node.box.volume() != other.box.volume())
            stays = node.box.volume() < other.box.volume();
        else
            stays = int(other.entries.size()) < LEAST;
    }
    stays ? stay(next) : leave(next);
}

// Fills the gaps with the last entries.
void RTree::Division::closeGaps() {
    // If slots 1, 2, 4, 7 and 9 stay, gap 0 gets entry 9 and gap 3 gets entry 7, which leaves the
    // order 9, 1, 2, 7, 4.
    std::size_t last = MOST;
    for (std::size_t slot = 0; slot < std::size_t(count); ++slot) {
        if (here[slot]) continue;
        do --last;
        while (!here[last]);
        node.entries[slot] = std::move(node.entries[last]);
    }
    node.entries.resize(std::size_t(count));
}

// The two boxes that lie farthest apart, relative to the whole extent, start the two nodes.
std::shared_ptr<RTree::Node> RTree::split(Node& node, Entry added) {
    // Stands for the new entry, which has no slot yet.
    constexpr int ADDED = -1;
    auto box = [&](int slot) -> const RRectangle& {
        return slot == ADDED ? added.box : node.entries[std::size_t(slot)].box;
    };
    RRectangle extent = node.box;
    extent.add(added.box);
    // Only pairs with a real gap between them exceed 0. Without one, both indices remain 0: the
    // entry in slot 0 starts the new node and the added one the old node.
    double widest = 0;
    int highestLow = 0;
    int lowestHigh = 0;
    auto compare = [&](double RRectangle::*min, double RRectangle::*max) {
        int low = ADDED;
        int high = ADDED;
        for (int slot = 0; slot < MOST; ++slot) {
            if (box(slot).*min >= box(low).*min)
                low = slot;
            else if (box(slot).*max <= box(high).*max)
                high = slot;
            // Sides 0 to 1 and 8 to 10 in an extent of 10 give 0.7.
            double separation = (box(low).*min - box(high).*max) / (extent.*max - extent.*min);
            // An extent of zero gives 0 / 0; the negated comparison skips this NaN.
            if (!(separation > widest)) continue;
            widest = separation;
            highestLow = low;
            lowestHigh = high;
        }
    };
    compare(&RRectangle::minX, &RRectangle::maxX);
    compare(&RRectangle::minY, &RRectangle::maxY);

    auto other = std::make_shared<Node>();
    other->level = node.level;
    if (highestLow == ADDED) {
        other->add(std::move(added));
    } else {
        other->add(std::move(node.entries[std::size_t(highestLow)]));
        // The added entry takes the freed slot, so from here on `node` and `other` hold all the
        // entries between them.
        node.entries[std::size_t(highestLow)] = std::move(added);
    }
    Division division{node, *other};
    division.open.fill(true);
    // If the added entry is to start the old node, it is now in the slot that it took over above.
    division.stay(std::size_t(lowestHigh == ADDED ? highestLow : lowestHigh));
    division.divide();
    return other;
}

std::vector<std::string> RTree::contains(const RRectangle& rectangle) const {
    std::vector<std::string> ids;
    collect(*_root, rectangle, ids);
    return ids;
}

void RTree::collect(const Node& node, const RRectangle& view, std::vector<std::string>& ids) {
    for (const Entry& entry : node.entries) {
        // Inner boxes and stored rectangles take the same test. Ids come out depth first in slot
        // order.
        if (!entry.box.intersects(view)) continue;
        if (entry.child)
            collect(*entry.child, view, ids);
        else
            ids.push_back(entry.id);
    }
}

bool RTree::find(const std::shared_ptr<Node>& node, const RRectangle& rectangle, const std::string& id,
                 std::vector<Step>& path) {
    for (std::size_t slot = 0; slot < node->entries.size(); ++slot) {
        const Entry& entry = node->entries[slot];
        path.push_back({node, slot});
        if (entry.child) {
            // Boxes of neighbouring nodes may overlap, so a failed search in one child goes on
            // with the next. On success, `path` leads from the root to the entry; on failure it is
            // as before.
            if (entry.box.contains(rectangle) && find(entry.child, rectangle, id, path)) return true;
        } else if (entry.id == id && entry.box == rectangle) {
            return true;
        }
        path.pop_back();
    }
    return false;
}

// Needs exactly the coordinates that were added, and removes one entry even if the same pair was
// added twice. Afterwards, a root with a single child gives way to this child, so the tree loses
// height.
bool RTree::deleteRRectangle(const RRectangle& rectangle, const std::string& id) {
    std::vector<Step> path;
    if (!find(_root, rectangle, id, path)) return false;
    path.back().node->remove(path.back().slot);
    condense(path);
    while (_root->level > 1 && _root->entries.size() == 1) _root = std::shared_ptr<Node>(_root->entries[0].child);
    return true;
}

// Dissolves nodes that have too few entries, and inserts these entries again.
void RTree::condense(std::vector<Step>& path) {
    std::vector<std::shared_ptr<Node>> dissolved;
    // Stops at the root, which may have fewer than LEAST entries.
    while (path.size() > 1) {
        auto node = path.back().node;
        path.pop_back();
        auto& [parent, slot] = path.back();
        if (node->entries.size() < LEAST) {
            parent->remove(slot);
            dissolved.push_back(node);
        } else {
            parent->entries[slot].box = node->box;
            parent->measure();
        }
    }
    // Nodes were collected from the leaves upwards and are taken from the back, so larger subtrees
    // return before single rectangles.
    for (; !dissolved.empty(); dissolved.pop_back())
        for (Entry& entry : dissolved.back()->entries) insert(std::move(entry), dissolved.back()->level);
}
