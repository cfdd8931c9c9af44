/*
 * Reads JSON texts into one component with fields of many kinds, and checks the values and the
 * errors. Everything lists the fields, some of which hold a Deed, a Shout or a Spot; Read runs a
 * JsonFields over them and returns the first error. One test reads a good text and looks at a
 * clone of the result, the other goes through wrong texts one by one.
 */
#include "host/assets/JsonFields.h"

#include <gtest/gtest.h>

#include <array>
#include <optional>

#include "host/objects/GameObject.h"

namespace host {
namespace {

// The jump to 4 makes Right 5, so its name gives that number only if the unnamed ones before it
// are counted too.
enum class Side : uint8_t { Left, FarRight = 4, Right };

struct Deed {
  DESCRIBE_AS("Fields.Deed", Deed)
 public:
  virtual ~Deed() = default;
  float at = 0;
  virtual void Fields(FieldList& f) { f("at", at); }
};

struct Shout : Deed {
  DESCRIBE_AS("Fields.Shout", Shout, Deed)
 public:
  std::string words;
  // The base goes first and on the same level, so "at" and "words" stand side by side in one
  // object.
  void Fields(FieldList& f) override {
    Deed::Fields(f);
    f("words", words);
  }
};
REGISTER(Shout);

struct Spot {
  int row = 7;
  void Fields(FieldList& f) { f("row", row); }
};

class Everything : public Component {
  DESCRIBE_AS("Fields.Everything", Everything, Component)
 public:
  Side side = Side::Left;
  glm::ivec3 cell{9};
  Bounds box;
  Mat4 matrix{1};
  Quat turn{1, 0, 0, 0};
  Vec4 rotation{0};
  double seconds = 0;
  std::array<bool, 2> flags{};
  std::vector<uint16_t> indices;
  std::vector<Vec2> points;
  AnimationCurve curve;
  std::optional<Spot> absent, empty;
  std::unique_ptr<Spot> held;
  std::vector<std::shared_ptr<Deed>> deeds;
  void Fields(FieldList& f) override {
    f("side", side);
    f("cell", cell);
    f("box", box);
    f("matrix", matrix);
    // Three numbers for a Quat are degrees; the Vec4 below gets the same three and must keep them
    // as they are.
    f("LocalRotation", turn);
    f("rotation", rotation);
    f("seconds", seconds);
    f("flags", flags);
    f("indices", indices);
    f("points", points);
    f("curve", curve);
    f("absent", absent);
    f("empty", empty);
    f("held", held);
    f("deeds", deeds);
  }
};
REGISTER(Everything);

// Returns an empty text where all went well. The Finder is empty, so no field that names an object
// can be read here: calling it would throw.
std::string Read(Everything& thing, const char* text) {
  std::string error;
  Json json = Json::parse(text);
  JsonFields fields(json, "file", {});
  fields.KeepError(error);
  fields.Read(thing);
  return error;
}

TEST(JsonFields, EveryKindIsReadAndCloned) {
  GameObject* source = GameObject::CreateTemplate("");
  EXPECT_EQ(Read(*source->AddComponent<Everything>(), R"({
    "side": "Right", "cell": [1, -2], "box": {"center": [1, 2, 3], "extents": [1, 1, 1]},
    "matrix": [1,0,0,0, 0,1,0,0, 0,0,1,0, 4,5,6,1], "LocalRotation": [0, 90, 0], "rotation": [0, 90, 0], "seconds": 0.1,
    "flags": [false, true], "indices": "AQAAAQ==", "points": "AACAPwAAAMA=", "empty": {}, "held": {"row": 2},
    "deeds": [null, {"Fields.Shout": {"at": 2, "words": "ho"}}]})"),
            "");
  GameObject* clone = GameObject::Instantiate(source);
  auto& thing = *clone->GetComponent<Everything>();
  EXPECT_EQ(thing.side, Side::Right);
  // Two numbers were given, so the third part is still the 9 it began with.
  EXPECT_EQ(thing.cell, glm::ivec3(1, -2, 9));
  EXPECT_EQ(thing.box.Max(), Vec3(2, 3, 4));
  EXPECT_EQ(thing.matrix[3], Vec4(4, 5, 6, 1));
  EXPECT_NEAR(ToEuler(thing.turn).y, 90, 0.01);
  EXPECT_EQ(thing.rotation, Vec4(0, 90, 0, 0));
  EXPECT_EQ(thing.seconds, 0.1);
  EXPECT_TRUE(thing.flags[1]);
  EXPECT_EQ(thing.indices, (std::vector<uint16_t>{1, 256}));
  EXPECT_EQ(thing.points, std::vector{Vec2(1, -2)});
  EXPECT_FALSE(thing.absent);
  // An empty object makes a Spot but sets nothing in it, hence the 7.
  EXPECT_EQ(thing.empty.value().row, 7);
  EXPECT_EQ(thing.held->row, 2);
  ASSERT_EQ(thing.deeds.size(), 2u);
  EXPECT_FALSE(thing.deeds[0]);
  EXPECT_EQ(dynamic_cast<Shout&>(*thing.deeds[1]).words, "ho");
  // The clone must have a Deed of its own, not share the source's.
  EXPECT_NE(thing.deeds[1], source->GetComponent<Everything>()->deeds[1]);
  DestroyNow(clone);
  DestroyNow(source);
  RunDestroys();
}

// Each error begins with the field at fault, or with "an item" for a value in a list, which has no
// name.
TEST(JsonFields, WrongValuesAreNamed) {
  const std::pair<const char*, const char*> cases[] = {
      {R"({"side": "ight"})", "side: there is no \"ight\""},
      {R"({"cell": [1, 2, 3, 4]})", "cell: has too many items"},
      {R"({"cell": [1.5]})", "an item: must be a whole number within its range"},
      {R"({"rotation": [1e99]})", "rotation: must be 4 numbers"},
      {R"({"indices": "AQAA"})", "indices: must be a list, or whole items of numbers in Base64"},
      {R"({"points": "AADAfwAAAAA="})", "points: must be a list, or whole items of numbers in Base64"},
      {R"({"curve": [[0, 0, 0, 0], [2, 1, 0, 0], [1, 5, 0, 0]]})", "curve: has keys out of order"},
      {R"({"deeds": [{"Fields.Everything": {}}]})", "an item: there is no Fields.Deed class Fields.Everything"},
      {R"({"deeds": [{"Fields.Shout": {"loud": 1}}]})", "loud: there is no such field"},
  };
  for (auto [text, error] : cases) {
    Everything thing;
    EXPECT_EQ(Read(thing, text), error);
    // Keys that are refused for their order must not stay behind in the curve.
    EXPECT_TRUE(std::ranges::is_sorted(thing.curve.keys, {}, &AnimationCurve::Key::time));
  }
}

}  // namespace
}  // namespace host
