/*
 * Checks the random numbers, the priority queue, the rectangles and their R-tree, and the load
 * log, each by itself and without game data. Seeds fix the random numbers, and time comes from a
 * clock that the test moves. The R-tree has to agree with a plain search through the same
 * rectangles.
 */
#include <doctest/doctest.h>

#include <algorithm>
#include <limits>
#include <set>

#include "base/Clock.h"
#include "base/Context.h"
#include "util/Random.h"
#include "util/TimeLog.h"
#include "util/priorityqueue/ArrayPriorityQueue.h"
#include "util/rtree/RTree.h"

TEST_CASE("random: a seed gives the sequence that every client has") {
    Random zero(0);
    for (int expected : {1559595546, 1755192844, 1649316166}) CHECK(zero.nextInt() == expected);
    Random a(42), b(-42);
    for (int expected : {1434747710, 302596119, 269548474}) {
        CHECK(a.nextInt() == expected);
        // The sign of a seed doesn't count: -42 gives the numbers of 42.
        CHECK(b.nextInt() == expected);
    }
    Random dice(0);
    // The upper bound is left out. The first number, 1559595546 / 2147483647 = 0.726, times the
    // span 10 gives 7, plus 1 is 8.
    for (int expected : {8, 9, 8, 6, 3}) CHECK(dice.nextMinMax(1, 11) == expected);
    CHECK(Random(0).nextNumber() == 0.7262432699679598);
    using Limits = std::numeric_limits<int>;
    // This span, 4294967295, doesn't fit into an int, so it has to be worked out in a wider type.
    CHECK(Random(0).nextMinMax(Limits::min(), Limits::max()) == -1559595548);
    // The lowest int has no positive counterpart, so the sign can't just be dropped here.
    CHECK(Random(Limits::min()).nextInt() >= 0);
    for (int i = 0; i < 50; ++i) {
        // With the bounds reversed, the values run down from 5 and leave out 2.
        int value = dice.nextMinMax(5, 2);
        CHECK(value >= 3);
        CHECK(value <= 5);
    }
    CHECK_THROWS(dice.nextMax(-1));
    std::vector<std::uint8_t> bytes{7};
    Random(0).nextBytes(bytes, 3);  // the lowest bytes of the numbers above
    // The bytes are added behind the 7 already there; 1559595546 % 256 is 26.
    CHECK(bytes == std::vector<std::uint8_t>{7, 26, 12, 70});
}

TEST_CASE("priority queue: the lowest priority comes first, and equal ones keep their order") {
    struct Item {
        int value, number;
        int priority() const { return value; }
    };
    ArrayPriorityQueue<Item> queue;
    std::shared_ptr<Item> items[4];
    const int priorities[] = {2, 0, 2, 1};
    for (int i = 0; i < 4; ++i) queue.add(items[i] = std::make_shared<Item>(Item{priorities[i], i}));
    // A condition passes over lower priorities; of the two items with 2, the one added first is
    // taken out.
    CHECK(queue.getNext([](const Item& item) { return item.value == 2; })->number == 0);
    queue.remove(items[3]);
    CHECK(!queue.contains(items[3]));
    CHECK(queue.getNext()->number == 1);
    CHECK(queue.peekNext()->number == 2);
    CHECK(queue.getNext()->number == 2);
    CHECK(!queue.getNext());
}

TEST_CASE("rectangles: their distances to points and to each other") {
    const RRectangle box{0, 0, 10, 10}, beside{13, 14, 20, 20}, touching{10, 5, 12, 6};
    // The gaps are 3 in x and 4 in y, so 5 in a straight line.
    CHECK(box.distanceToRRectangle(beside) == 5);
    CHECK(box.distanceToRRectangle(touching) == 0);
    CHECK(box.distanceToPoint(5, 12) == 2);
    // The other rectangle reaches 4 beyond the edge at x 10 and 3 beyond that at y 0, so its far
    // corner is 5 away.
    CHECK(box.furthestDistance({4, -3, 14, 5}) == 5);
    CHECK(box.united(beside) == RRectangle{0, 0, 20, 20});
    CHECK(box.toString() == "(0, 0), (10, 10)");
}

TEST_CASE("R-tree: finds the same as a plain search, also after rectangles were deleted") {
    Random random(7);
    RTree tree;
    std::vector<RRectangle> all;
    auto rectangle = [&](int size) {
        int x = random.nextMax(1000), y = random.nextMax(1000);
        return RRectangle::between(x, y, x + random.nextMax(size), y + random.nextMax(size));
    };
    auto check = [&](std::size_t from) {
        for (int i = 0; i < 50; ++i) {
            RRectangle view = rectangle(300);
            std::set<std::string> expected;
            for (std::size_t k = from; k < all.size(); ++k)
                if (all[k].intersects(view)) expected.insert(std::to_string(k));
            auto found = tree.contains(view);
            CHECK(std::set(found.begin(), found.end()) == expected);
            // The set hides duplicates; the count shows whether an id was found twice.
            CHECK(found.size() == expected.size());
        }
    };
    CHECK(!tree.getBounds());
    for (int i = 0; i < 500; ++i) {
        all.push_back(rectangle(40));
        tree.addRRectangle(all.back(), std::to_string(i));
    }
    check(0);
    for (std::size_t i = 0; i < 480; ++i) CHECK(tree.deleteRRectangle(all[i], std::to_string(i)));
    // Rectangle 499 is still there, but under its own id: both must match to delete it.
    CHECK(!tree.deleteRRectangle(all[499], "0"));
    check(480);
}

TEST_CASE("R-tree: a full leaf splits into five and six, and the new one is searched first") {
    RTree tree;
    for (int i = 0; i < 11; ++i) tree.addRRectangle(RRectangle::between(i * 10, 0, i * 10 + 5, 5), std::to_string(i));
    // This view covers all eleven, so the result shows the order in which the leaves are searched.
    auto found = tree.contains(RRectangle::between(0, 0, 200, 5));
    // The two rectangles that lie furthest apart begin the new leaves. If others are equally near, the first one joins
    // first, until the old leaf has six.
    CHECK(found == std::vector<std::string>{"10", "6", "7", "8", "9", "0", "1", "2", "3", "4", "5"});
}

TEST_CASE("load log: after a restart of the client, times begin at 0 again") {
    ManualClock clock(70'000);
    { Context before; }
    clock.advance(400);
    std::string sent;
    TimeLog::setSender([&](const std::string& log) { sent = log; });
    // PHASE was not begun, so it counts from 0, the moment of the restart at 70,000; 400 have
    // passed since.
    TimeLog::endTimeLog("PHASE");
    TimeLog::finish();
    CHECK(sent == "[PHASE] START:0 -- END:400 -- TOTAL:400;");
}
