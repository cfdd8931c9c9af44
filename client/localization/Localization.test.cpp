/*
 * Drives the localization from launch to label against texts and tables held in memory. The
 * fixture packs a list of supported languages and some launch texts into a bundle, sets the
 * device's language and clears the preferences. A test then takes the fixture's own
 * LocalizationMod or the shared instance through InitializeOnLaunch, Initialize and SetLang, as
 * far along that order as it needs. Hooks, preferences and shared instances are static and outlast
 * a test, so the destructor resets many of them and some tests put back the rest.
 */
#include <gmock/gmock.h>

#include "config/ConfigTest.h"
#include "config/TableExtend.h"
#include "config/tables/TableBattle_Skill.h"
#include "config/tables/TableItem_Main.h"
#include "facade/Game.h"
#include "facade/Localize.h"
#include "host/assets/AssetBundle.h"
#include "host/assets/BuiltIn.h"
#include "host/assets/Pack.h"
#include "host/canvas/TextMesh.h"
#include "host/device/Device.h"
#include "host/device/Preferences.h"
#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"
#include "localization/Lang.h"
#include "localization/LocalizationLabel.h"
#include "localization/LocalizationMod.h"
#include "ui/framework/facade/UI.h"
#include "ui/widgets/text/TextLocalize.h"

using namespace SlgGame;
using Facade::Localize;
using Externals = VlkGame::Facade::UI::Externals;
using testing::ElementsAre;
using VkGUI::FontUsage;
using enum host::SystemLanguage;

namespace {

struct Localization : ConfigTest {
  Localization() {
    // A language saved by an earlier test would win over the device's.
    host::Preferences::DeleteAll();
    host::Device::Current().language = English;
    // The first list holds lines that must not match: a note, and " Debug" with a space before it.
    // The double semicolon and the second 10 must do no harm, and the first number, 10, becomes
    // the default. In the texts, "early" stands before any section, "btn_no" has no text, and
    // "tips_loading" has a second equals sign that belongs to the text.
    Texts("#Debug=1\n Debug=1\nDebug=10; 15;;40;10\nRelease=10;15;40", R"(early=x
[10]
tips_loading = Loading {0} = {1}
btn_yes = Yes
# btn_yes = No
btn_no =
[40]
btn_yes=是)");
    // English has no font on purpose, so that a test can see the base language's font stand in.
    for (auto [language, font] : {std::pair(English, ""), {German, "Deutsch"}, {ChineseSimplified, "Song"}}) {
      LocalizationInfo info;
      info.language = language;
      info.mainFont = font;
      profile.LocalizationInfoList.push_back(info);
    }
    lang.Start();
  }
  ~Localization() override {
    lang.Dispose();
    // The launch texts are read from this bundle, so it is taken out of use before the bundles are
    // unloaded.
    host::BuiltIn::Use(nullptr);
    host::AssetBundle::UnloadAll();
    host::Preferences::DeleteAll();
    Localize::GetHotfixStringPatch = nullptr;
    // Initialize binds these to the mod it runs on. The fixture's own mod dies with the test, so a
    // binding left here would point to a dead object.
    Externals::GetFontByUsage = Externals::GetFontTextMeshByUsage = nullptr;
    Externals::GetCurrentLanguage = nullptr;
    Facade::Game::TraceEventLogWithString = nullptr;
    host::Scene::UnloadAll();
  }
  void Texts(const std::string& open, const std::string& texts) {
    host::BuiltIn::Use(
        host::AssetBundle::OpenMemory(host::PackBundle({{"Lang/LangOpen.txt", open}, {"Lang/LangStatic.txt", texts}})));
  }
  void Launch() {
    mod.InitializeOnLaunch();
    mod.Initialize(&profile);
  }

  LocalizationMod mod;
  LocalizationProfile profile;
  LangMainMod& lang = LangMainMod::Inst();
};

}  // namespace

TEST_F(Localization, ChoosesAmongTheSupportedLanguages) {
  struct {
    int saved;
    GameLanguage device, chosen;
  } cases[] = {
      {-1, German, German},  {-1, Chinese, ChineseSimplified}, {-1, Norwegian, English}, {40, German, ChineseSimplified},
      {26, German, English},
  };
  // The same mod is launched again for each case. A saved number other than -1 wins over the
  // device: 40 gives ChineseSimplified on a German device, while 26 is not in the list and falls
  // back to English, not to the device's German.
  for (auto& one : cases) {
    host::Preferences::SetInt("UsedLanguage", one.saved);
    host::Device::Current().language = one.device;
    Launch();
    EXPECT_EQ(mod.CurrentLanguage(), one.chosen) << one.saved;
    EXPECT_EQ(host::Preferences::GetInt("UsedLanguage"), int(one.chosen));
    // The profile is added again at each launch, and entries of the same language are replaced, so
    // three stay three.
    EXPECT_EQ(mod.LocalizeInfoList().size(), 3u) << "also after a restart";
  }
  EXPECT_FALSE(mod.IsSupport(Arabic));
  LocalizationInfo added;
  added.language = Arabic;
  // Support has to come before SetLang, which would otherwise turn Arabic into the default. The
  // profile knows no Arabic, so the Initialize below shows that the added entry survives.
  mod.AddSupport(Arabic);
  mod.AddLocalizationInfo(added);
  mod.SetLang(Arabic, true);
  mod.Initialize(&profile);
  EXPECT_EQ(mod.CurrentLanguage(), Arabic);
  EXPECT_EQ(LocalizationMod::GetLangSpaceChar(ChineseTraditional), 160);
  EXPECT_EQ(LocalizationMod::GetLangSpaceChar(English), 32);
  // One character in the range is enough. Kana lie below it and Hangul above it.
  EXPECT_TRUE(LocalizationMod::IsCN("a城b"));
  EXPECT_FALSE(LocalizationMod::IsCN("カナ 한글"));
}

TEST_F(Localization, HasItsLaunchTextsBeforeAnythingElse) {
  mod.InitializeOnLaunch();
  EXPECT_EQ(mod.GetStaticText("btn_yes"), "Yes");
  EXPECT_EQ(mod.GetStaticText("tips_loading"), "Loading {0} = {1}");
  EXPECT_EQ(mod.GetStaticText("tips_loading", 5, "MB"), "Loading 5 = MB");
  EXPECT_EQ(mod.GetStaticText("btn_no"), "btn_no");
  // InitializeOnLaunch saves nothing, so the device's language still decides. German is supported
  // but has no section in the launch texts.
  host::Device::Current().language = German;
  mod.InitializeOnLaunch();
  EXPECT_EQ(mod.GetStaticText("btn_yes"), "Yes") << "the default language stands in";

  // With an empty list each language is supported, so German stays current and its section is
  // looked for. "[x]" is no number and stops the loading before any text is kept, so "a" comes
  // back as its key. In the second text the default's section is used: "a=1" is kept, and the
  // repeated key stops the loading there.
  for (const char* broken : {"[x]\na=1", "[10]\na=1\na=2"}) {
    Texts("", broken);
    mod.InitializeOnLaunch();
    EXPECT_EQ(mod.GetStaticText("a"), std::string(broken).starts_with("[x") ? "a" : "1");
    EXPECT_TRUE(mod.IsSupport(Arabic));
  }
}

TEST_F(Localization, TellsAllOfAChangeInOrder) {
  Launch();
  std::vector<std::string> told;
  // Assigning replaces whatever listened before, so only the recorder is called.
  auto hear = [&](Action<>& action, const char* name) { action = Func<void>([&told, name] { told.push_back(name); }); };
  Action<>* hooks[] = {&Localize::OnPreLangChanged, &Localize::OnRefreshTextMeshFont, &Localize::OnRefreshLangString,
                       &Externals::OnLanguageChanged, &Localize::OnLangChanged};
  const char* names[] = {"before", "fonts", "texts", "screens", "labels"};
  // The hooks are static and the recorders refer to the local "told", so the former listeners are
  // kept here and put back at the end of the test.
  std::vector<Action<>> kept;
  for (int i = 0; i < 5; ++i) {
    kept.push_back(*hooks[i]);
    hear(*hooks[i], names[i]);
  }

  EXPECT_FALSE(mod.SetLang(English, false));
  EXPECT_FALSE(mod.SetLang(Arabic, false)) << "not supported, so English again";
  EXPECT_TRUE(told.empty());
  // Chinese is turned into ChineseSimplified before anything is compared, so this is a real
  // change.
  EXPECT_TRUE(mod.SetLang(Chinese, false));
  EXPECT_THAT(told, ElementsAre("before", "fonts", "texts", "screens", "labels"));
  EXPECT_EQ(mod.GetStaticText("btn_yes"), "是");

  EXPECT_EQ(Externals::GetFontByUsage(FontUsage::MainFont), "Song");
  mod.SetLang(English, false);
  EXPECT_EQ(Externals::GetFontByUsage(FontUsage::MainFont), "Song") << "the base language stands in";
  EXPECT_EQ(Externals::GetFontByUsage(FontUsage::None), "");
  EXPECT_EQ(Externals::GetCurrentLanguage(), English);
  for (int i = 0; i < 5; ++i) *hooks[i] = kept[size_t(i)];
}

TEST_F(Localization, FindsTextsInLayers) {
  Rows(R"({
    "Lang_English": [{"id": "both", "English": "en {0}"}, {"id": "only", "English": "one"}, {"id": "patched", "English": "old"},
                     {"id": "broken", "English": "{0"}],
    "Lang_German": [{"id": "both", "German": "de {0}"}, {"id": "only"}, {"id": "patched", "German": "alt"}],
    "Lang_Patch": [{"id": "patched", "English": "new"}]})");
  std::vector<std::string> misses;
  Facade::Game::TraceEventLogWithString = Func<void, const std::string&, const Utils::JsonTable&>(
      [&](const std::string& name, const Utils::JsonTable& fields) { misses.push_back(name + Utils::ToJson(fields)); });
  // This hides the fixture's own mod: from here on the test works on the shared instance.
  auto& mod = LocalizationMod::Inst();
  mod.InitializeOnLaunch();
  mod.Initialize(&profile);
  EXPECT_EQ(Lang::Get("only"), "one");
  // Without values the places stay as they are written.
  EXPECT_EQ(Lang::Get("both"), "en {0}");
  EXPECT_EQ(Lang::Get("both", 5), "en 5");
  EXPECT_EQ(Lang::Get("patched"), "new");
  // A text whose places can't be read gives its key instead of a half-filled text.
  EXPECT_EQ(Lang::Get("broken", 1), "broken");
  std::string text = "only";
  // Key and target share one memory here, so the key must not be lost when the target is written.
  lang.GetInto(text, text);
  EXPECT_EQ(text, "one") << "a text may hold its own key";
  // Emptied first, so that the check below sees only what "robot" causes.
  errors.clear();
  lang.GetInto(text, "robot", {}, false);
  EXPECT_EQ(text, "robot");
  EXPECT_THAT(errors, ElementsAre()) << "a game without robots needs no text for them";
  EXPECT_EQ(Lang::GetTexture("icon"), "en_icon.png");
  // The first Initialize already found "only" without a patch. Clearing the tables and
  // initializing again must make that earlier answer be forgotten.
  Rows(R"({"Lang_Patch": [{"id": "only", "English": "new"}]})");
  TableMain::TableUtil::TableManager::Clear();
  mod.Initialize(&profile);
  EXPECT_EQ(Lang::Get("only"), "new") << "after a restart";

  mod.SetLang(German, false);
  EXPECT_EQ(Lang::Get("both", 5), "de 5");
  // The patch row has English alone and the German row has no text, so the English table answers.
  // It still counts as a miss for German, as the list below shows.
  EXPECT_EQ(Lang::Get("only"), "one");
  EXPECT_EQ(Lang::Get("none"), "none");
  EXPECT_THAT(misses, ElementsAre(R"(languageMiss{"key":"only","language_type":"de"})",
                                  R"(languageMiss{"key":"none","language_type":"de"})"));
  EXPECT_EQ(Lang::Get("patched"), "alt");
  // "patched" was asked for just before, without this function, and that answer must not stick.
  Localize::GetHotfixStringPatch = [](std::string_view key) { return "neu " + std::string(key); };
  EXPECT_EQ(Lang::Get("patched"), "neu patched") << "a patch that comes later counts";
  EXPECT_EQ(Lang::GetTexture("icon"), "de_icon.png");
  EXPECT_EQ(VkGUI::TextLocalize::GetLang("both"), "de {0}");
}

TEST_F(Localization, LabelsFollowTheLanguage) {
  Rows(R"({"Lang_English": [{"id": "hello", "English": "Hello {0}"}], "Lang_Chinese": [{"id": "hello", "ChineseS": "你好{0}"}]})");
  auto& mod = LocalizationMod::Inst();
  mod.InitializeOnLaunch();
  mod.Initialize(&profile);
  mod.SetLang(English, false);
  auto* object = host::GameObject::Create("label");
  auto* text = object->AddComponent<host::Text>();
  auto* label = object->AddComponent<LocalizationLabel>();
  // Sets key and values and shows them at once. After the change of language the label must fetch
  // the text again by itself, with the same "Ada".
  label->SetTextValue("hello", {"Ada"});
  EXPECT_EQ(text->text(), "Hello Ada");
  mod.SetLang(ChineseSimplified, false);
  EXPECT_EQ(text->text(), "你好Ada");
  host::DestroyNow(object);
  // The label is destroyed by now, so this change runs after its listener is gone. It also leaves
  // the shared instance in English.
  mod.SetLang(English, false);
}

TEST_F(Localization, RowsPutTheirValuesIntoTexts) {
  Rows(
      R"({"Lang_English": [{"id": "skill", "English": "deals { 0 } and {1}, {2}"}, {"id": "item", "English": "{0} of {1} {0}"}]})");
  auto& mod = LocalizationMod::Inst();
  mod.InitializeOnLaunch();
  mod.Initialize(&profile);
  mod.SetLang(English, false);
  TableMain::TableBattle_Skill skill;
  skill.LangSkillDescribe = "skill";
  skill.SkillDescribeSupply = {"5%", "{0}"};
  TableMain::TableItem_Main item;
  item.LangName = "item";
  item.NameParam = {"box", "gold"};
  // The space before a place goes, and so do spaces inside its braces: "deals { 0 } and" becomes
  // "deals5% and". A value that looks like a place, "{0}", is not filled again, and {2}, which has
  // no value, stays.
  EXPECT_EQ(TableExtend::LangSkillDescFormat(skill, ""), "deals5% and{0}, {2}");
  EXPECT_EQ(TableExtend::LangSkillDescFormat(skill, "ff0000"), "deals<color=#ff0000>5%</color> and<color=#ff0000>{0}</color>, {2}");
  // A place may occur twice and takes the same value both times.
  EXPECT_EQ(TableExtend::ItemLangName(item), "box of gold box");
}
