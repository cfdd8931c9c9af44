/*
 * Puts the real plate prefabs on a map and checks that piecemeal updates leave each showing widget
 * where a full update would put it. The constructor loads plates, words and icons and starts in
 * English. Speak then changes the language and TurnWindow the screen, which also starts a short
 * time of grace. WrongPlate compares the places before and after a forced update and returns what
 * is wrong, or an empty string. Language and screen are shared by the whole process, so the
 * destructor goes back to English.
 */
#pragma once
#include <filesystem>

#include "facade/Localize.h"
#include "host/base/Files.h"
#include "host/base/Strings.h"
#include "host/canvas/Text.h"
#include "host/device/Screen.h"
#include "localization/LocalizationMod.h"
#include "worldmap/objects/heads/GameSceneUIMod.h"
#include "worldmap/objects/heads/testing/HeadsRig.h"

// A map on which real plates hang over what stands there, in one of two languages.
class PlatesRig : public SlgGame::HeadsRig {
 public:
  // WithPlates runs before the base is built, so it must stay static.
  explicit PlatesRig(Files files) : HeadsRig("{}", WithPlates(std::move(files))) {
    SlgGame::MapMainUIProxyShared::HotFixImpUICom.clear();
    for (auto language : {SlgGame::GameLanguage::English, SlgGame::GameLanguage::German})
      SlgGame::LocalizationMod::Inst().AddLocalizationInfo({.language = language});
    // Format turns doubled braces into single ones, so the first entry gives the id town as Town
    // in English and Stadt in German.
    for (auto [word, english, german] : kWords)
      Rows(host::Format(
          R"({{"Lang_English": [{{"id": "{0}", "English": "{1}"}}], "Lang_German": [{{"id": "{0}", "German": "{2}"}}]}})", word,
          english, german));
    Rows(kIcons);
    Speak(false);
  }
  ~PlatesRig() override { Speak(false); }

  static bool SpeaksGerman() { return SlgGame::LocalizationMod::Inst().CurrentLanguage() == SlgGame::GameLanguage::German; }
  static void Speak(bool german) {
    if (SlgGame::LocalizationMod::Inst().SetLang(german ? SlgGame::GameLanguage::German : SlgGame::GameLanguage::English, true)) {
      SlgGame::Facade::Localize::OnRefreshLangString();
      SlgGame::Facade::Localize::OnLangChanged();
    }
  }

  void TurnWindow(int width, int height) {
    host::Screen::Resize(width, height);
    turned_ = host::Clock::Time();
  }

  // Each widget must be where it comes when all are placed anew, and say nothing in the other language.
  std::string WrongPlate() {
    // Taken before the forced update, since LateUpdate moves the same widgets.
    const auto places = Places();
    for (const auto& root : heads.UI3DRootConfigs)
      if (root) root->forceUpdate = true;
    heads.LateUpdate();
    for (const auto& [ui, right] : Places()) {
      for (const auto* text : ui->gameObject->GetComponentsInChildren<host::Text>())
        for (auto [word, english, german] : kWords)
          if (text->text().find(SpeaksGerman() ? english : german) != std::string::npos)
            return host::Format("{0} says {1}", ui->ResName, text->text());
      auto found = places.find(ui);
      // They follow the window five times a second.
      if (found == places.end() || host::Clock::Time() < turned_ + 0.3f) continue;
      const auto& [at, size] = found->second;
      // 0.02 bounds the length of the difference, so a scale that is 0.012 off on three axes
      // fails: that makes 0.0208.
      if (glm::distance(at, right.first) > 1 || glm::distance(size, right.second) > 0.02f)
        return host::Format("{0} is at {1}, {2} in size {3}, not at {4}, {5} in size {6}", ui->ResName, at.x, at.y, size.x,
                            right.first.x, right.first.y, right.second.x);
    }
    return "";
  }

 private:
  // No German word may contain its English one, or WrongPlate would take it for a leftover. With
  // Wolf in both languages, a correct plate would fail.
  static constexpr std::tuple<const char*, const char*, const char*> kWords[] = {
      {"town", "Town", "Stadt"},    {"centre", "Centre", "Mitte"}, {"tower", "Tower", "Turm"},  {"farm", "Farm", "Hof"},
      {"wolf", "Wolf", "Graubein"}, {"trap", "Trap", "Falle"},     {"fort", "Fort", "Festung"}, {"flag", "Flag", "Fahne"}};

  static constexpr const char* kIcons = R"({"Common_Params": [
      {"id": 7101, "ParameterName": "Lod_wanjiazhubao", "ParameterValue": "own.png#leader.png#ally.png#other.png#enemy.png"},
      {"id": 7102, "ParameterName": "Lod_wanjiazhubao2", "ParameterValue": "own2.png#leader2.png#ally2.png#other2.png#enemy2.png"},
      {"id": 7103, "ParameterName": "CastleLodIconSize", "ParameterValue": "40#40"},
      {"id": 7104, "ParameterName": "Lod_lianmengyaosai", "ParameterValue": "ours.png#theirs.png"}]})";

  static Files WithPlates(Files files) {
    // They are written in the font that is built in.
    const std::string font = R"("font": "Fonts/Main.ttf", )";
    for (const auto& file : std::filesystem::directory_iterator(PLATES))
      if (file.path().extension() == ".prefab")
        files.push_back({"plates/" + file.path().filename().string(), host::ReplaceAll(host::ReadFile(file.path()), font, "")});
    return files;
  }
  // Keyed by address, so that a widget is found again after the update. One that shows up just
  // then has no old place and isn't compared.
  std::map<const SlgGame::GameSceneUIBase*, std::pair<host::Vec3, host::Vec3>> Places() const {
    std::map<const SlgGame::GameSceneUIBase*, std::pair<host::Vec3, host::Vec3>> places;
    for (const auto& list : heads.UpdateFollowList)
      for (const auto& ui : list)
        if (ui->State == SlgGame::E3DUIState::Showing && ui->gameObject)
          places[ui.get()] = {ui->gameObject->transform()->LocalPosition(), ui->gameObject->transform()->LocalScale()};
    return places;
  }

  // Before the first turn, turned_ + 0.3 is below zero, so places are compared from the start.
  double turned_ = -1;
};
