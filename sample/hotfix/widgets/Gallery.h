#pragma once
// The show-case of the widget kit: a page for each theme, each a screen of its own in a file of its own.
//
//   GALLERY_PAGE(2, "Badges", BadgesPage);      behind "UI-WidgetsBadges.prefab" (see scripts/kit/gallery.py)
#include <map>

#include "ui/framework/UIControllerList.h"
#include "ui/framework/UILogicBase.h"

namespace SlgGame::Hotfix {

// Made when its button is tapped, and destroyed when the player turns to another page.
class GalleryPage : public VlkGame::UILogicBase {
 public:
  static std::map<int, std::string>& Titles();  // in the order of the buttons
  static std::string ScreenOf(const std::string& title) { return "UI-Widgets" + title + ".prefab"; }
  virtual bool CloseDialog() { return false; }  // as a show-case's

 protected:
  static void Say(const std::string& caption);
};

#define GALLERY_PAGE(number, title, Class)          \
  REGISTER_UI(GalleryPage::ScreenOf(title), Class); \
  [[maybe_unused]] static const bool REGISTER_JOIN(page_, __LINE__) = GalleryPage::Titles().emplace(number, title).second

}  // namespace SlgGame::Hotfix
