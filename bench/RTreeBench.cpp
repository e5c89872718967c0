/*
 * Fills RTree and the r-tree of Boost with the same random rectangles, asks both for the same
 * views, and compares time and number of hits. The seed is fixed, and both trees are asked equally
 * often, so the two totals can be compared at the end.
 */
#include <boost/geometry.hpp>
#include <boost/geometry/index/rtree.hpp>
#include <boost/iterator/function_output_iterator.hpp>

#include "bench/Bench.h"
#include "util/Random.h"
#include "util/rtree/RTree.h"

namespace {

using Corner = boost::geometry::model::point<double, 2, boost::geometry::cs::cartesian>;
using Box = boost::geometry::model::box<Corner>;
using Item = std::pair<Box, std::string>;

// Compares RTree with another implementation: a background of 10,000 items, and a thousand views in random places.
void run(Bench& bench) {
    Random random(1);
    // Takes the lower corner from the whole area and each side from half of `size` up to `size`:
    // 200 to 400 for items, 1000 to 2000 for views.
    auto rectangle = [&](int size) {
        double x = random.nextMax(50000), y = random.nextMax(50000);
        return RRectangle{x, y, x + random.nextMinMax(size / 2, size), y + random.nextMinMax(size / 2, size)};
    };
    auto boxOf = [](const RRectangle& r) { return Box({r.minX, r.minY}, {r.maxX, r.maxY}); };

    RTree tree;
    boost::geometry::index::rtree<Item, boost::geometry::index::quadratic<16>> other;
    for (int i = 0; i < 10000; ++i) {
        RRectangle item = rectangle(400);
        std::string id = "Background" + std::to_string(i);
        tree.addRRectangle(item, id);
        other.insert(Item(boxOf(item), id));
    }
    std::vector<RRectangle> views;
    for (int i = 0; i < 1000; ++i) views.push_back(rectangle(2000));

    std::size_t found = 0, wanted = 0;
    auto ask = [&] {
        for (const RRectangle& view : views) found += tree.contains(view).size();
    };
    auto askOther = [&] {
        for (const RRectangle& view : views) {
            std::vector<std::string> ids;
            // Gathers the ids in a vector, because contains() returns a collection as well; merely
            // counting would be less work than RTree does.
            auto take = [&](const Item& item) { ids.push_back(item.second); };
            other.query(boost::geometry::index::intersects(boxOf(view)), boost::make_function_output_iterator(take));
            wanted += ids.size();
        }
    };
    auto times = Bench::medians(50, {askOther, ask});
    bench.ratio("a view of 10,000", times[1] / double(views.size()), times[0] / double(views.size()), 2);
    // The totals of all rounds must be equal: a single hit more or less in one view breaks the
    // limit of 0.
    bench.limit("differences", std::abs(double(found) - double(wanted)), 0, "items");
}

const Bench rtree("r-tree", run);

}  // namespace
