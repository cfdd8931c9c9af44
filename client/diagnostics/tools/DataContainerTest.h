#pragma once
// Developers' trials of what the map is built of. They only write to the log.

namespace Velkin::BigSceneFx::Test {

// Times adding, searching and removing 100,000 random points in each of the map's containers; a warning a step.
struct DataContainerTest {
  // Makes the points and runs all that follow.
  static void Main();
  static void Test_QuadTree(bool isDynamic);
  static void Test_UniformCell();
  static void TestChunk();
};

struct CollectionsTest {
  // Shows how equal values of a small array are grouped.
  static void NativeSharedIntTest();
};

}  // namespace Velkin::BigSceneFx::Test
