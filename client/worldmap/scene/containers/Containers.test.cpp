/*
 * Checks the containers against results that are known by other means. The quad tree is compared
 * with a plain scan over a map that goes through the same changes, while the grid and the chunk
 * array are checked with small layouts worked out by hand. Refused calls are checked by their
 * return value and by the captured log text, so the wording of those messages matters here. The
 * random numbers use the default seed, which makes each run the same.
 */
#include <random>

#include "host/base/LogLines.h"
#include "worldmap/scene/containers/ChunkArray.h"
#include "worldmap/scene/containers/QuadTree.h"
#include "worldmap/scene/containers/UniformCell.h"

using namespace Velkin::BigSceneFx;
using testing::ElementsAre;

namespace {

TEST(QuadTree, FindsWhatAScanFindsWhileThingsMoveAndGo) {
  for (bool dynamic : {true, false}) {
    QuadTree<int> tree({0, 0, 1500, 1500}, {.IsDynamic = dynamic, .MinmumQuad = 10'000});
    // Four full levels below the root, which isn't counted: 4 + 16 + 64 + 256 = 340.
    if (!dynamic) EXPECT_EQ(std::pair(tree.Depth(), tree.NodeCount()), std::pair(4, 340));
    std::minstd_rand random;
    std::map<int, Vec2> points;
    for (int i = 0; i < 3000; ++i) {
      // With 3000 rounds over 1000 ids, many ids come up again. That covers moving a stored object
      // as well as removing one that isn't there.
      int id = int(random() % 1000);
      // The added half keeps points off the whole-numbered edges of the search rectangle, so the
      // test doesn't depend on which edge belongs to it.
      Vec2 point{float(random() % 1500) + 0.5f, float(random() % 1500) + 0.5f};
      if (i % 5 == 0) EXPECT_EQ(tree.Remove(id), points.erase(id));
      else if (points[id] = point; !tree.TryUpdateObjectPosition(id, point)) tree.Add(id, point);
    }
    host::Rect rect{300, 200, 700, 600};
    CircleRange circle{{900, 800}, 450};
    // Multisets, so that an object reported twice fails the comparison.
    std::multiset<int> inRect, inCircle, found;
    for (auto [id, point] : points) {
      if (rect.Contains(point)) inRect.insert(id);
      if (circle.Overlaps(point, 0)) inCircle.insert(id);
    }
    for (auto* record : tree.GetObjects(rect)) found.insert(record->Data);
    EXPECT_EQ(std::exchange(found, {}), inRect);
    for (auto* record : tree.GetObjects(circle)) found.insert(record->Data);
    EXPECT_EQ(found, inCircle);

    // The callback removes the object from the tree while Clear is still running, which Clear has
    // to withstand.
    tree.Clear([&](int id) {
      tree.Remove(id);
      points.erase(id);
    });
    EXPECT_TRUE(points.empty() && tree.ObjectCount() == 0 && tree.NodeCount() == 0);
  }
}

TEST(QuadTree, SplitsAFullLeaf) {
  QuadTree<int> tree({0, 0, 8, 8}, {.MaxObjectsPerNode = 2});
  tree.Add(1, {1, 1});
  tree.Add(2, {4, 4});
  // Two objects fill the root to its limit without splitting it; the third one does.
  EXPECT_EQ(tree.NodeCount(), 0);
  tree.Add(3, {7, 1});
  tree.Add(4, {1, 7});
  tree.Add(5, {1, 7});
  // A point on the dividing line at 4 belongs to the quad that begins there.
  EXPECT_EQ(tree.GetObject(2)->Owner->QuadRect(), (host::Rect{4, 4, 4, 4}));
  EXPECT_EQ(tree.GetObject(4)->Owner->OffsetToRoot(), 0);
  EXPECT_EQ(tree.GetObject(5)->Owner, tree.GetLeafNodeAtPosition({1, 7}));
  // No split can separate objects at the same point.
  for (int id = 6; id < 30; ++id) tree.Add(id, {1, 1});
  EXPECT_EQ(tree.Depth(), 3);  // the smallest takes any number

  EXPECT_THROW(tree.Add(1, {2, 2}), std::invalid_argument);
  // This point lies on the outer far corner. The tree holds 30 objects by now but the search finds
  // 29: this one is left out, yet it can still be removed.
  tree.Add(99, {8, 8});
  EXPECT_TRUE(tree.GetObjects(host::Rect{-9, -9, 99, 99}).size() == 29 && tree.Remove(99));
}

struct Item final : IUniformCellStorageable<Item> {
  explicit Item(Vec2 at) : at(at) {}
  bool Inside(const host::Rect& rect) const override { return rect.Contains(at); }
  bool FastRemove(std::vector<Item*>& list) override { return std::erase(list, this); }
  Vec2 GetPosition() const override { return at; }
  Vec2 at;
};

TEST(UniformCell, SearchesEachCellOnce) {
  VlkGame::D::InitLogCallback(false, true, true, true);
  host::LogLines log;
  UniformCell<Item> grid({0, 0, 550, 100}, 100, 0);
  // The expected indices follow column + 5 * row. The first is 0 + 5 = 5, as -0.5 counts as column
  // 0, and the second is 4 + 5 = 9. The third is in column 5 and gives 5 + 10 = 15, the same as
  // column 0 of the next row.
  Item left({-0.5f, 150}), right({450, 150}), wrapped({510, 250});
  EXPECT_EQ(
      (std::vector{grid.Add(-0.5f, 150, &left), grid.Add(450, 150, &right), grid.Add(510, 250, &wrapped), grid.Add(0, 500, &left)}),
      (std::vector{5, 9, 15, -1}));
  EXPECT_THAT(log.Take(), testing::HasSubstr(".Add] invalid cellIndex=25, xPos=0, zPos=500"));
  for (host::Rect all : {host::Rect{-200, 0, 900, 400}, {-1e9f, -1e9f, 2e9f, 2e9f}}) {
    std::vector<Item*> found;
    grid.Search(all, found);
    EXPECT_THAT(found, ElementsAre(&left, &right, &wrapped));
  }
  host::Rect near{300, 0, 199, 200};
  // From (260, 150) the item lies straight along the row, two cells on. From (260, 50) it is two
  // cells across and one up, which is neither straight nor diagonal.
  EXPECT_EQ(grid.SearchMin(near, {260, 150}), &right);
  EXPECT_EQ(grid.SearchMin(near, {260, 50}), nullptr);  // it lies off the eight directions
  EXPECT_TRUE(grid.Remove(450, 150, &right) && !grid.Remove(9, &right) && grid.Count() == 2);
}

TEST(ChunkArray, StaysPacked) {
  host::LogLines log;
  ChunkNativeArray<char> array;
  array.Setup(2);
  ChunkEntityObject<char> a, b, c, d;
  auto add = [&](auto& entity, char element) {
    // The entity has to be stored first, since Set needs its place in the array.
    array.AddJobObject(entity);
    entity.Set(element);
  };
  auto chunks = [&] {
    std::string text;
    array.circleCullingJob = [&](std::span<char> elements, int count, const CircleRange&) {
      text += std::string(elements.data(), size_t(count)) + "|";
    };
    int count = array.RunCircleCullingJob({});
    return text + std::to_string(count);
  };
  add(a, 'a');
  add(b, 'b');
  add(c, 'c');
  EXPECT_EQ(chunks(), "ab|c|2");
  // Within the first chunk b moves into the place of a, then c comes over from the second chunk to
  // fill the end. The second chunk is now empty and no longer visited.
  EXPECT_TRUE(array.RemoveJobObject(a));
  EXPECT_EQ(chunks() + b.Get() + c.Get(), "bc|1bc");
  add(d, 'd');
  // The emptied chunk was kept and takes d, so there are still two.
  EXPECT_TRUE(chunks() == "bc|d|2" && array.ChunkCount() == 2);
  EXPECT_EQ(log.Take(), "");

  // Names the slot that c occupies, but the chunk compares addresses and so refuses it.
  ChunkEntityObject<int> impostor{{.chunkArray = &array, .whichChunk = 0, .indexInChunk = 1}};
  // Each call must return false for the next one to run, so the three log lines below also prove
  // that all three ran.
  EXPECT_FALSE(array.AddJobObject(b) || array.RemoveJobObject(a) || array.RemoveJobObject(impostor));
  EXPECT_EQ(log.Take(), "JobTrunkError!!!\n[ChunkArrayBase.RemoveJobObject]JobTrunkError111!!!\nJobTrunkError!!!\n");
  EXPECT_THROW(a.Get(), std::logic_error);
  EXPECT_THROW(impostor.Set(1), std::logic_error);
  std::vector<char> all;
  array.CopyTo(all);
  // The second chunk has room for two, but its unused slot isn't copied.
  EXPECT_THAT(all, ElementsAre('b', 'c', 'd'));
}

}  // namespace
