/*
 * Tests the lookup of components by class and the engine's small collections: a pool, a bit set, a
 * list and a ring. A tiny tree of described classes serves the first two tests, which go from the
 * shared class lists to a container built from one. The other tests each build their own
 * collections and walk them through filling, wrapping, edges and wrong places. Apart from the
 * archetypes, which live as long as the process, nothing passes from one test to the next.
 */
#include "engine/core/LongBitSet.h"
#include "engine/core/MemoryPool.h"
#include "engine/core/ValueTypeList.h"
#include "engine/core/ValueTypeRingBuffer.h"
#include "engine/core/VlkContainer.h"
#include "host/base/LogLines.h"

using namespace Velkin::Common;

namespace {

struct Part {
  DESCRIBE(Part)
 public:
  virtual ~Part() = default;
};
struct Body : Part, VlkComponent {
  DESCRIBE(Body, Part)
};
struct IShakes {
  DESCRIBE(IShakes)
 public:
  virtual ~IShakes() = default;
};
struct Camera : Part, VlkComponent, IShakes {
  DESCRIBE(Camera, Part, IShakes)
};
struct Abstract : Part {
  DESCRIBE(Abstract, Part)
  virtual void Do() = 0;
};

TEST(Archetype, OneAListOfClasses) {
  const Type *body = &TypeOf<Body>(), *camera = &TypeOf<Camera>();
  auto* both = Archetype::Create({body, camera});
  EXPECT_EQ(both, Archetype::Create({body})->Append({camera}));
  EXPECT_NE(both, Archetype::Create({camera, body}));
  EXPECT_EQ(both->Index(TypeOf<IShakes>()), 1);
  // Both classes derive from Part; the first in the list wins.
  EXPECT_EQ(both->Index(TypeOf<Part>()), 0);
  // Asked twice, because the second answer comes from the remembered miss.
  for (int i = 0; i < 2; ++i) EXPECT_EQ(both->Index(TypeOf<Abstract>()), -1);
  EXPECT_THROW(Archetype::Create({body, body}), std::invalid_argument);
}

struct Entity : VlkContainer<Part> {
  using VlkContainer::VlkContainer, VlkContainer::removeAt;
};

TEST(VlkContainer, FindsComponentsByClass) {
  Entity entity(Archetype::Create({&TypeOf<Body>(), &TypeOf<Camera>()}));
  auto* body = entity.GetComponent<Body>();
  EXPECT_EQ(entity[0], body);
  EXPECT_EQ(body->Owner(), &entity);
  EXPECT_EQ(body->Owner()->GetComponent<IShakes>(), entity.GetComponent<Camera>());
  // Places outside the container are ignored: both components are still there for the removal at
  // 0.
  entity.removeAt(-1);
  entity.removeAt(2);
  entity.removeAt(0);
  EXPECT_EQ(entity.GetComponent<Body>(), nullptr);
  EXPECT_NE(entity.AddComponent<Body>(), nullptr);
  // The removal closed the gap: Camera moved to place 0, so the new Body stands at 1.
  EXPECT_EQ(entity.GetComponent<Body>(), entity[1]);
  EXPECT_EQ(entity[2], nullptr);
  EXPECT_EQ(Entity().GetComponent<Body>(), nullptr);
  try {
    // Abstract has a pure virtual method, so no component can be made from it and the constructor
    // must throw.
    Entity wrong(std::vector{&TypeOf<Abstract>()});
    ADD_FAILURE();
  } catch (const std::runtime_error& e) {
    EXPECT_STREQ(e.what(), "can't add Abstract");
  }
}

TEST(MemoryPool, TheLongestWaitingFirstAndNoneTwice) {
  host::LogLines lines;
  int a, b, c;
  MemoryPool<int*> pool(2);
  // The second return of a is logged and counts as done, but takes no room. With a and b inside,
  // the pool of two is full and refuses c.
  EXPECT_TRUE(pool.Free(&a) && pool.Free(&b) && pool.Free(&a));
  EXPECT_EQ(lines.Take(), "[MemoryPool.Free] given back twice\n");
  EXPECT_FALSE(pool.Free(&c));
  // Repeated rounds show that the order still holds after the places have been used many times
  // over.
  for (int i = 0; i < 9; ++i) {
    EXPECT_EQ(pool.Alloc(), &a);
    EXPECT_EQ(pool.Alloc(), &b);
    EXPECT_EQ(pool.Alloc(), nullptr);
    EXPECT_TRUE(pool.Free(&a) && pool.Free(&b));
  }
  MemoryPool<std::unique_ptr<int>> owner;
  EXPECT_TRUE(owner.Free(std::make_unique<int>(1)) && owner.Free(std::make_unique<int>(2)));
  EXPECT_EQ(*owner.Alloc(), 1);
}

TEST(LongBitSet, SetsOfDifferentSizes) {
  LongBitSet small(32), large(100);
  // The size names the highest bit, so 32 is still valid and 33 is the first to throw.
  small.SetBit(32, true);
  EXPECT_THROW(small.SetBit(33, true), std::out_of_range);
  small.SetBit(3, true);
  large.SetBit(99, true);
  large.Or(small);
  EXPECT_TRUE(large.IsBitSet(3) && large.IsBitSet(32) && large.IsBitSet(99));
  small.SetBit(3, false);
  // Clear takes out the bits that small has, now only 32, so 3 survives. And then keeps only what
  // small has too, which ends 3.
  large.Clear(small);
  EXPECT_TRUE(large.IsBitSet(3) && !large.IsBitSet(32));
  large.And(small);
  EXPECT_FALSE(large.IsBitSet(3));
  EXPECT_NE(LongBitSet(10), LongBitSet(11));
}

TEST(ValueTypeList, Places) {
  ValueTypeList<int> list;
  for (int i : {1, 2, 3}) list.Add(i);
  // Inserting a list into itself must read the old items: 1, then 1 2 3, then the former rest 2 3.
  list.InsertRange(1, list);
  EXPECT_EQ(list, (std::vector{1, 1, 2, 3, 2, 3}));
  list.RemoveRange(0, 2);
  // The list is now 2 3 2 3; writing 9 over the first 3 leaves a single 3 for the two removals.
  list.GetRef(1) = 9;
  EXPECT_TRUE(list.Remove(3));
  EXPECT_FALSE(list.Remove(3));
  list.Sort([](int a, int b) { return b - a; });
  EXPECT_EQ(list, (std::vector{9, 2, 2}));
  list.Sort();
  EXPECT_EQ(list.BinarySearch(9), 2);
  // A miss gives the complement of the place where the value would go: in 2 2 9, 5 belongs at 2.
  EXPECT_EQ(list.BinarySearch(5), ~2);
  EXPECT_THROW(list.GetRef(3), std::out_of_range);
  EXPECT_THROW(list.RemoveAt(3), std::out_of_range);
}

TEST(ValueTypeList, StretchesRoomAndWalks) {
  ValueTypeList<int> list;
  list.Add(5);
  EXPECT_EQ(list.Capacity(), 4);
  list.AddRange(std::vector{4, 3, 2, 5});
  EXPECT_EQ(list.Capacity(), 8);
  // Five items don't fit in four places, but room for exactly five is allowed.
  EXPECT_THROW(list.Capacity(4), std::out_of_range);
  list.Capacity(5);
  // From 5 4 3 2 5, sorting three items from place 1 gives 5 2 3 4 5; reversing two from place 3
  // gives 5 2 3 5 4.
  list.Sort(1, 3);
  list.Reverse(3, 2);
  EXPECT_EQ(list, (std::vector{5, 2, 3, 5, 4}));
  EXPECT_EQ(list.IndexOf(5, 1), 3);
  EXPECT_EQ(list.IndexOf(5, 1, 2), -1);
  // Searches only the last two items, 5 and 4, which are in falling order as the comparison wants.
  EXPECT_EQ(list.BinarySearch(3, 2, 4, [](int a, int b) { return b - a; }), 4);
  std::vector<int> copy(3);
  list.CopyTo(1, copy, 1, 2);
  EXPECT_EQ(copy, (std::vector{0, 2, 3}));
  EXPECT_THROW(list.CopyTo(copy), std::out_of_range);
  // The walk ends at the first step after a change: one item is added to the five, and no endless
  // loop follows.
  for (auto walk = list.GetEnumerator(); walk.MoveNext();) list.Add(walk.Current());
  EXPECT_EQ(list.Count(), 6);
}

TEST(ValueTypeRingBuffer, KeepsTheNewest) {
  ValueTypeRingBuffer<int> ring(3);
  for (int i : {1, 2, 3, 4}) ring.Add(i);
  EXPECT_EQ(std::vector(ring.begin(), ring.end()), (std::vector{2, 3, 4}));
  EXPECT_TRUE(ring.Contains(4) && !ring.Contains(1));
  auto step = ring.begin();
  ring.Add(5);
  // An iterator taken before the fifth Add must throw, since the slots have moved on beneath it.
  EXPECT_THROW(++step, std::logic_error);
  ring.RemoveHead(1);
  EXPECT_EQ(ring.GetRef(0), 4);
  EXPECT_THROW(ring.GetRef(2), std::out_of_range);
  ring.RemoveHead(5);
  EXPECT_EQ(ring.Count(), 0);
}

TEST(ValueTypeRingBuffer, ReferencesEndBeforeTheirSlotIsWrittenAgain) {
  ValueTypeRingBuffer<int> ring(8);
  // Eleven values in eight places leave 3 to 10, so place 0 holds 3 and place 7 holds 10.
  for (int i = 0; i < 11; ++i) ring.Add(i);
  auto newest = ring.GetElementReference(7), oldest = ring.GetElementReference(0);
  EXPECT_TRUE(oldest.IsValid());
  newest.Value() = 42;
  for (int i = 0; i < 6; ++i) ring.Add(0);
  EXPECT_FALSE(oldest.IsValid());
  EXPECT_EQ(newest.Value(), 42);
  // The seventh Add ends the reference, although only the eighth would push the newest item out.
  ring.Add(0);
  EXPECT_THROW(newest.Value(), std::logic_error);

  ring.GetRef(7) = 5;
  newest = ring.GetElementReference(7);
  ring.Clear();
  ring.Add(6);
  EXPECT_EQ(newest.Value(), 5) << "not somebody else's";
}

}  // namespace
