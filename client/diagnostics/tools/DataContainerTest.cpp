/*
 * Times inserting, searching and deleting 100,000 points in a quad tree, a uniform grid and a
 * chunked array, and logs the results without checking them. Main creates the shared points and
 * ids before the tests that use them; TestChunk makes its own records. Trial does the timing and
 * wording for all three containers. Separately, NativeSharedIntTest groups equal numbers and logs
 * the resulting index lists.
 */
#include "diagnostics/tools/DataContainerTest.h"

#include "host/base/Format.h"
#include "host/base/Log.h"
#include "host/base/Random.h"
#include "worldmap/scene/containers/ChunkArray.h"
#include "worldmap/scene/containers/QuadTree.h"
#include "worldmap/scene/containers/UniformCell.h"

using host::Rect;

namespace Velkin::BigSceneFx::Test {
namespace {

constexpr int _testDataCount = 100'000, kSide = 1500;
// Covers 150 x 150 of 1500 x 1500, a hundredth of the area, so evenly spread points give about
// 1,000 hits.
constexpr Rect kSearched{400, 400, 150, 150};

// The map lies in x and z, so the range's y is compared with pos.z and the height is ignored. All
// edges count as inside: x = 400 and x = 550 both match.
bool Holds(const Rect& range, const host::Vec3& pos) {
  return pos.x >= range.x && pos.x <= range.xMax() && pos.z >= range.y && pos.z <= range.yMax();
}

host::Vec3 RandomPoint() { return {host::Random::Range(0, kSide), 100, host::Random::Range(0, kSide)}; }

// Gives 0, 100, ... 99,900, which is 1,000 ids.
std::vector<int> IdsToDelete() {
  std::vector<int> ids;
  for (int id = 0; id < _testDataCount; id += 100) ids.push_back(id);
  return ids;
}

struct TestStructData final : IUniformCellStorageable<TestStructData> {
  TestStructData(int id, host::Vec3 pos) : id(id), pos(pos) {}
  bool Inside(const Rect& range) const override { return Holds(range, pos); }
  // Overwrites the entry with the last one and shortens the list, so nothing is shifted but the
  // order changes: removing a from a, b, c leaves c, b. False means that the entry wasn't in the
  // list.
  bool FastRemove(std::vector<TestStructData*>& list) override {
    auto found = std::ranges::find(list, this);
    if (found == list.end()) return false;
    *found = list.back();
    list.pop_back();
    return true;
  }
  host::Vec2 GetPosition() const override { return {pos.x, pos.z}; }

  int id;
  host::Vec3 pos;
};

struct TestChunkData {
  int id = 0;
  host::Vec3 pos{0};
};
using TestChunkEntity = ChunkEntityObject<TestChunkData>;

// The grid is given pointers into this array, so it must not grow or be refilled while a grid is
// in use.
std::vector<TestStructData> _testDataArray;
std::vector<int> _deleteArray;

// Looks only at the first count records, which must not exceed the span. Hits are appended, so the
// caller has to start with an empty list.
void DoSearchJob(std::span<TestChunkData> records, int count, const Rect& range, std::vector<TestChunkData>& results) {
  for (const TestChunkData& record : records.first(size_t(count)))
    if (Holds(range, record.pos)) results.push_back(record);
}

// Each step gives the number of things that it dealt with. A tick is 100 ns.
struct Trial {
  template <class Step>
  void Time(std::string_view format, Step step) const {
    auto began = std::chrono::steady_clock::now();
    auto count = step();
    // The clock is read before the text is formatted, so logging isn't timed. 2,500,000 ns make
    // 25,000 ticks, shown as 2 ms because the division drops the rest.
    int64_t ticks = std::chrono::nanoseconds(std::chrono::steady_clock::now() - began).count() / 100;
    host::Console::Write(host::LogType::Warning, "[Test]" + name + " " + Format(format, count, ticks / 10'000, ticks));
  }
  template <class Items, class Add>
  void Insert(Items& items, Add add) const {
    Time("Insert {0} data cost {1}ms tick={2}", [&] {
      std::ranges::for_each(items, add);
      return items.size();
    });
  }
  template <class Find>
  void Search(const std::string& title, Find find) const {
    // The title becomes part of the format string, so it must not contain braces.
    Time(title + " Result: Num={0}, costTime={1}ms tick={2}", find);
  }
  template <class Remove>
  void Delete(const std::vector<int>& ids, Remove remove) const {
    Time("Delete {0} Data, costTime={1}ms tick={2}", [&] {
      std::ranges::for_each(ids, remove);
      return ids.size();
    });
  }

  std::string name;
};

}  // namespace

void DataContainerTest::Main() {
  _testDataArray.clear();
  _testDataArray.reserve(_testDataCount);
  for (int id = 0; id < _testDataCount; ++id) _testDataArray.emplace_back(id, RandomPoint());
  _deleteArray = IdsToDelete();
  Test_QuadTree(false);
  Test_QuadTree(true);
  Test_UniformCell();
  TestChunk();
}

void DataContainerTest::Test_QuadTree(bool isDynamic) {
  QuadTreeConfig config{.IsDynamic = isDynamic};
  if (!isDynamic) config.MinmumQuad = 10'000;
  QuadTree<int> tree({0, 0, kSide, kSide}, config);
  // Logged before the insert, so depth and node count are those of the empty tree.
  host::Console::Write(host::LogType::Warning, Format("[Test]QuadTreeF Create isDynamic={0} Depth={1}, NodeCount={2}", isDynamic,
                                                      tree.Depth(), tree.NodeCount()));
  Trial trial{Format("QuadTreeF isDynamic={0}", isDynamic)};
  trial.Insert(_testDataArray, [&](TestStructData& point) { tree.Add(point.id, point.GetPosition()); });
  trial.Search("Search", [&] { return tree.GetObjects(kSearched).size(); });
  trial.Delete(_deleteArray, [&](int id) { tree.Remove(id); });
}

void DataContainerTest::Test_UniformCell() {
  UniformCell<TestStructData> grid({0, 0, kSide, kSide}, 100, 0);
  std::vector<TestStructData*> found;
  Trial trial{"UniformCell"};
  trial.Insert(_testDataArray, [&](TestStructData& point) { grid.Add(point.pos.x, point.pos.z, &point); });
  trial.Search("Search", [&] {
    grid.Search(kSearched, found);
    return found.size();
  });
  trial.Delete(_deleteArray, [&](int id) {
    TestStructData& point = _testDataArray[size_t(id)];
    // Removal passes the same position as Add did, so a point must not move while it is in the
    // grid.
    grid.Remove(point.pos.x, point.pos.z, &point);
  });
}

void DataContainerTest::TestChunk() {
  // Created at full size, because the array is handed references to these entities and growing the
  // vector would move them.
  std::vector<TestChunkEntity> entities(_testDataCount);
  std::vector<TestChunkData> records;
  for (int id = 0; id < _testDataCount; ++id) {
    entities[size_t(id)].entityID = id;
    records.push_back({id, RandomPoint()});
  }
  ChunkNativeArray<TestChunkData> array;
  array.Setup(4000);
  array.rectSearchJob = &DoSearchJob;

  Trial trial{"ChunkNativeArray"};
  trial.Insert(entities, [&](TestChunkEntity& entity) {
    array.AddJobObject(entity);
    array.Set(entity, records[size_t(entity.entityID)]);
  });
  for (const char* title : {"Search1", "Search2"}) {
    // A fresh list for each run, since DoSearchJob appends and the second count would otherwise
    // include the first.
    std::vector<TestChunkData> found;
    trial.Search(title, [&] {
      array.RunSearchJob(kSearched, found);
      return found.size();
    });
  }
  trial.Delete(IdsToDelete(), [&](int id) { array.RemoveJobObject(entities[size_t(id)]); });
  array.Dispose();
}

void CollectionsTest::NativeSharedIntTest() {
  const std::vector<int> source{5, 5, 5, 1, 9, 5, 8, 1};
  std::map<int, std::vector<int>> groups;
  for (size_t i = 0; i < source.size(); ++i) groups[source[i]].push_back(int(i));
  std::vector<int> sorted, groupOf(source.size()), counts;
  // The map goes through the values in ascending order: 1 at 3 7, 5 at 0 1 2 5, 8 at 6, 9 at 4. So
  // sorted is 3 7 0 1 2 5 6 4, groupOf is 1 1 1 0 3 1 2 0 and counts is 2 4 1 1.
  for (const auto& [value, indices] : groups) {
    for (int index : indices) {
      sorted.push_back(index);
      // The group's own count is added only after this loop, so the size of counts is still the
      // number of the current group.
      groupOf[size_t(index)] = int(counts.size());
    }
    counts.push_back(int(indices.size()));
  }

  std::string text;
  auto section = [&](const char* title, const std::vector<int>& values) {
    text += Format("{0} == ", title);
    for (int value : values) text += Format("{0} ", value);
    text += '\n';
  };
  section("sourceArray", source);
  section("GetSortedIndices", sorted);
  section("GetSharedIndexArray", groupOf);
  section("GetSharedValueIndexCountArray", counts);
  section("GetSharedValueIndicesBySharedIndex 0", groups.begin()->second);
  // Needs at least two different values in source.
  section("GetSharedValueIndicesBySharedIndex 1", std::next(groups.begin())->second);
  host::Console::Write(host::LogType::Error, text);
}

}  // namespace Velkin::BigSceneFx::Test
