/*
 * Checks that no component or data asset describes two fields of the same name at one level. A
 * collector stands in for a file, is passed to each creatable type's Fields, and gathers the names
 * that come up twice.
 */
#include <gtest/gtest.h>

#include "host/canvas/RectTransform.h"
#include "host/objects/DataAsset.h"
#include "host/objects/Fields.h"
#include "host/objects/GameObject.h"

using namespace host;

namespace {

// Walks a class as a file would that has one item in every list.
class NameCheck : public FieldList {
 public:
  // Names met twice, each followed by a space; empty means the type passed.
  std::string doubled;

 private:
  static constexpr size_t kDeepest = 8;  // some records hold lists of their own kind

  void Note(const char* name) {
    if (name && !levels_.back().insert(name).second) doubled += std::string(name) + " ";
  }
  void Bool(const char* name, bool&) override { Note(name); }
  void Whole(const char* name, int64_t&, size_t) override { Note(name); }
  void Double(const char* name, double&) override { Note(name); }
  void Floats(const char* name, float*, size_t) override { Note(name); }
  void Text(const char* name, std::string&) override { Note(name); }
  void Thing(const char* name, Object*&, const Type&) override { Note(name); }
  bool Enter(const char* name) override {
    Note(name);
    levels_.emplace_back();
    return true;
  }
  bool EnterList(const char* name, size_t& count) override {
    // An empty list gets one item so that its fields are visited too. With 8 levels open it stays
    // empty, which ends the descent into records that hold their own kind.
    if (count == 0 && levels_.size() < kDeepest) count = 1;
    return Enter(name);
  }
  void Leave() override { levels_.pop_back(); }

  // One set of names for each open level, starting with one for the object itself, so a nested
  // record may reuse an outer name.
  std::vector<std::set<std::string>> levels_{1};
};

// A file could not set two such fields apart.
TEST(FieldNames, NoComponentOrDataAssetHasOneTwice) {
  auto check = [](auto& thing, const Type& type) {
    NameCheck names;
    thing.Fields(names);
    EXPECT_EQ(names.doubled, "") << type.Name();
  };
  const auto components = Type::Derived(TypeOf<Component>()), assets = Type::Derived(TypeOf<DataAsset>());
  // With nothing registered the loops would check nothing and the test would pass.
  ASSERT_FALSE(components.empty() || assets.empty());
  for (const Type* type : components) {
    if (!type->CanCreate() || type->Is(TypeOf<Transform>())) continue;
    GameObject* object = GameObject::CreateWith<RectTransform>("asleep");
    object->SetActive(false);
    check(*object->AddComponent(*type), *type);
    DestroyNow(object);
  }
  for (const Type* type : assets)
    if (auto* asset = type->New<DataAsset>()) {
      check(*asset, *type);
      DestroyNow(asset);
    }
}

}  // namespace
