#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

// A rectangle including its sides: two rectangles that only touch do intersect.
struct RRectangle {
    double minX = 0, minY = 0, maxX = 0, maxY = 0;

    static RRectangle between(double x1, double y1, double x2, double y2);
    bool intersects(const RRectangle& other) const {
        return maxX >= other.minX && minX <= other.maxX && maxY >= other.minY && minY <= other.maxY;
    }
    bool contains(const RRectangle& other) const;
    bool containedBy(const RRectangle& other) const { return other.contains(*this); }
    bool edgeOverlaps(const RRectangle& other) const {
        return minX == other.minX || maxX == other.maxX || minY == other.minY || maxY == other.maxY;
    }
    void add(const RRectangle& other);
    double volume() const { return (maxX - minX) * (maxY - minY); }
    double enlargement(const RRectangle& other) const;  // by how much the area grows if it has to hold `other`, too
    RRectangle united(const RRectangle& other) const;
    double distanceToPoint(double x, double y) const { return distanceToRRectangle({x, y, x, y}); }
    double distanceToRRectangle(const RRectangle& other) const;  // width of the gap; 0 if they touch
    double furthestDistance(const RRectangle& other) const;      // to the farthest corner of `other`
    std::string toString() const;
    bool operator==(const RRectangle&) const = default;
};

// Finds the ids of all stored rectangles that touch a given rectangle. The order of the result depends only on the
// order in which rectangles were added and deleted: backgrounds are built from it and must look the same on every
// client.
class RTree {
public:
    RTree();
    void addRRectangle(const RRectangle& rectangle, const std::string& id);
    bool deleteRRectangle(const RRectangle& rectangle, const std::string& id);
    std::vector<std::string> contains(const RRectangle& rectangle) const;
    std::vector<std::string> intersects(const RRectangle& rectangle) const { return contains(rectangle); }
    std::optional<RRectangle> getBounds() const;

private:
    static constexpr int MOST = 10;
    static constexpr int LEAST = 5;

    struct Node;
    struct Entry {
        RRectangle box;
        std::shared_ptr<Node> child;  // null in a leaf
        std::string id;               // empty except in a leaf
    };
    struct Node {
        int level = 1;  // 1 for a leaf
        RRectangle box;
        std::vector<Entry> entries;

        void add(Entry entry);
        void remove(std::size_t slot);
        void measure();
    };
    struct Step {
        std::shared_ptr<Node> node;
        std::size_t slot;
    };
    struct Division;

    void insert(Entry entry, int level);
    // returns the second node if the first was full and had to be split, else null
    std::shared_ptr<Node> place(Node& node, Entry entry);
    static std::shared_ptr<Node> split(Node& node, Entry entry);
    static void collect(const Node& node, const RRectangle& view, std::vector<std::string>& ids);
    static bool find(const std::shared_ptr<Node>& node, const RRectangle& rectangle, const std::string& id,
                     std::vector<Step>& path);
    void condense(std::vector<Step>& path);

    std::shared_ptr<Node> _root;
};
