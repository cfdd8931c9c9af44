#pragma once
// What the player has picked on the map, and what he can order there. A tap selects; a drag from his selected castle aims a march.
#include <optional>
#include <string>
#include <vector>

#include "game/OpStateMain.h"
#include "host/base/Action.h"
#include "host/base/Math.h"
#include "sample/hotfix/heads/Selection.h"

namespace SlgGame {
class IObjEventData;
class ObjectDataBase;
}  // namespace SlgGame

namespace SlgGame::Hotfix {

class MapOrders : public host::Tracked {
 public:
  struct Choice {
    std::string text;  // its key
    Func<void> order;
  };
  static constexpr size_t kMostChoices = 4;
  static MapOrders& Inst();

  static void EnterState(eOpState state);

  void Tap(ObjectDataBase* object, const host::Vec3& ground);  // none for open land
  void Select(ObjectDataBase* object);
  void Offer(ObjectDataBase* object);
  void OfferAnew();                                    // for what is selected, after a change
  const std::string& About() const { return about_; }  // the news that told what was tapped
  const std::vector<Choice>& Menu() const { return menu_; }
  void Menu(std::vector<Choice> menu) { menu_ = std::move(menu); }
  void FollowSelected();                        // once a frame
  std::optional<host::Vec3> MenuPlace() const;  // none where it is about no place
  void Choose(size_t index);

  // True where the finger is its own from now on.
  bool BeginAiming(host::Vec2 point);
  void Aim(host::Vec2 point, bool letGo);
  void EndAiming();  // without a march

 private:
  void OfferMarks(const host::Vec3& ground);
  void Gone(IObjEventData&) { Select(nullptr); }
  void Changed(IObjEventData& event);

  Ref<ObjectDataBase> selected_;
  std::unique_ptr<Selection> selection_;
  std::optional<host::Vec3> place_;  // of open land
  std::string about_;
  int64_t aimedAt_ = 0;
  int line_ = 0;  // from the castle to the finger
  std::vector<Choice> menu_;
};

}  // namespace SlgGame::Hotfix
