#pragma once
// A show-case is one piece of the client, shown by itself. One line in its .cpp puts it into the menu:
//
//   SHOWCASE("Crowd", CrowdShow);
//
// It is made when the player chooses it, and destroyed when he goes back. A frame lies over it: "Back", a caption, and a
// button for each thing that it can do.
#include <map>
#include <memory>
#include <string>

#include "engine/core/VlkModule.h"
#include "host/base/Action.h"
#include "host/base/Type.h"

namespace host {
class Transform;
}
namespace VlkGame {
class GameUIContainer;
}

namespace SlgGame::Hotfix {

// To a list whose template has a "Label".
void AddButton(VlkGame::GameUIContainer& list, const std::string& label, Func<void> action);

class Showcase : public host::Tracked {
 public:
  virtual ~Showcase() = default;

  // Otherwise the town goes before Open, with its camera and its sun.
  virtual bool KeepsTown() const { return false; }
  virtual void Open() = 0;
  virtual void Update() {}  // every frame
  virtual void Close() = 0;
  virtual bool CloseDialog() { return false; }  // the back key closes what lies over it first

 protected:
  void Button(const std::string& label, Func<void> action);
  void Say(const std::string& caption);
  static host::Transform* Frame();  // for widgets of its own
  // At once: a screen that is only hidden would soon come back as it was left.
  static void CloseScreen(const std::string& name);
};

class ShowcaseMod : public VlkGame::VlkModule {
 public:
  static constexpr const char *MenuName = "UI-Menu.prefab", *FrameName = "UI-Showcase.prefab";
  using Maker = std::unique_ptr<Showcase> (*)();
  static ShowcaseMod& Inst();

  std::map<std::string, Maker> all;  // by title

  // From the menu; those that are only screens also over the map.
  void Open(const std::string& title);
  bool IsOpen() const { return bool(open_); }
  bool CoversMap() const { return open_ && overMap_; }
  void Leave();   // back to the menu, or to the map
  void GoBack();  // the back key

  bool NeedUpdate() const override { return true; }
  void Update() override;
  void Dispose() override;

 private:
  std::unique_ptr<Showcase> open_;
  bool overMap_ = false;
};

#define SHOWCASE(title, Class)                                            \
  [[maybe_unused]] static const bool REGISTER_JOIN(showcase_, __LINE__) = \
      ShowcaseMod::Inst().all.emplace(title, [] { return std::unique_ptr<Showcase>(new Class); }).second

}  // namespace SlgGame::Hotfix
