// Does a screen show what it was told last, whatever came before? One with all kinds of controls goes through a random history;
// what it shows then is compared with the same screen freshly opened and told the same. fuzz/play starts it.
#include <gmock/gmock.h>

#include "fuzz/ScreenHistory.h"
#include "fuzz/Seeds.h"
#include "host/canvas/ScrollRect.h"
#include "host/draw/Renderer.h"
#include "resources/manager/StandardResourceManager.h"
#include "ui/framework/UIControllerList.h"
#include "ui/framework/UIState.h"
#include "ui/framework/VlkGuiExtensions.h"
#include "ui/framework/controls/GameAdvancedCountDown.h"
#include "ui/framework/controls/GameButton.h"
#include "ui/framework/controls/GameCheckBox.h"
#include "ui/framework/controls/GameColorMaskImage.h"
#include "ui/framework/controls/GameCountDown.h"
#include "ui/framework/controls/GameDropdown.h"
#include "ui/framework/controls/GameInputField.h"
#include "ui/framework/controls/GameJumpNumber.h"
#include "ui/framework/controls/GamePanelExpander.h"
#include "ui/framework/controls/GameProgressBar.h"
#include "ui/framework/controls/GameTextScroll.h"
#include "ui/framework/controls/GameTexture.h"
#include "ui/framework/lists/GameCarousel.h"
#include "ui/framework/lists/GameScrollPage.h"
#include "ui/framework/lists/GameTileLoop2.h"
#include "ui/framework/lists/GameTileLoopPer.h"
#include "ui/framework/lists/GameUIContainerPer.h"
#include "ui/framework/media/GameUIEffect.h"
#include "ui/widgets/anim/GameSmoothProgressBar.h"
#include "ui/widgets/badges/RedDotManager.h"
#include "ui/widgets/badges/UIRedDot.h"
#include "ui/widgets/lists/GameUITree.h"
#include "ui/widgets/loading/LazyLoadPrefab.h"
#include "ui/widgets/text/AdvancedText.h"
#include "ui/widgets/text/NumberRoller.h"
#include "ui/widgets/text/TextLocalize.h"

namespace {

using namespace VlkGame;
using host::Format, host::GameObject, host::Vec2;
using SlgGame::GameListLoop, SlgGame::GameTreeNode, SlgGame::GameUITree, SlgGame::GameUITreeComponent;
using Externals = Facade::UI::Externals;
using std::string;

// ---- The template: rows of six cards, each with a control.

// clang-format off
string Card(int at, const string& name, const string& components, const std::vector<string>& children = {}) {
  // Cards fill a grid of six columns and five rows from the upper left. For at = 8 that is column
  // 2, row 1: x is 0.333 and y is 0.8, so the anchors go from 0.333, 0.6 to 0.5, 0.8. An index
  // above 29 would lie below the screen.
  const float x = float(at % 6) / 6, y = 1 - float(at / 6) / 5;
  // The size of -8 makes the card that much smaller than its cell, which leaves a gap to its
  // neighbours. The text ends in a comma, so components must not be empty and must not begin with
  // one, unlike what Node takes as more.
  return Thing(name, Format(R"("RectTransform": {{"anchorMin": [{0}, {1}], "anchorMax": [{2}, {3}], "size": [-8, -8]}}, )",
                            x, y - 0.2f, x + 1 / 6.0f, y) + components, children);
}
string Scroller(int at, const string& name, const char* kind, const string& layout, const std::vector<string>& items) {
  // The kind is the name of the component that scrolls, ScrollRect or UIScrollRect. It finds its
  // content by path, so the name given here has to be the card's own. Content starts with no
  // height and depends on its layout or its list for one.
  return Card(at, name, Format(R"("RectMask2D": {{}}, "EmptyGraphic": {{}}, "{0}": {{"content": "Safe/{1}/Content", "horizontal": false}})",
                               kind, name), {Node("Content", 0, 0, 150, 0, layout, items)});
}
string Tab(const string& name, int x) {
  // The paths are fixed to the card "Tabs", so a tab works just there. Sharing the group is what
  // lets one tab go off when another goes on.
  return Node(name, x, 0, 40, 40, R"(, "Image": {}, "Toggle": {"graphic": "Safe/Tabs/)" + name + R"(/Mark", "group": "Safe/Tabs"})",
              {Node("Background", 0, 0, 40, 40, "", {Node("Off", 0, 0, 20, 20, R"(, "Image": {})")}),
               Node("Mark", 0, 0, 10, 10, R"(, "Image": {})")});
}
string Look(const char* name, const char* color, const string& lock) {
  // The lock part is put in front of another key, so it has to be empty or end in a comma. Each
  // state writes its own name into Word in its own colour, which makes the state readable in the
  // picture.
  return Format(R"({{"stateName": "{0}", {2}
                    "stateTextMesh": [{{"gameObject": "Safe/Look/Word", "color": "{1}", "isChangeContent": true, "content": "{0}"}}]}})",
                name, color, lock);
}

// What an entry of the lists consists of. Item looks for "Icon" by this name, so the two have to
// be changed together.
const std::vector<string> kItem{Node("Icon", 0, 0, 20, 20, R"(, "LazyLoadImage": {})"), Text("Text")};
const string kFits = R"(, "ContentSizeFitter": {"verticalFit": "PreferredSize"})";
// In a corner of some cards.
const string kMore = Thing("More", R"("RectTransform": {"anchorMin": [0, 0], "anchorMax": [1, 1], "size": [0, 0]})", {
    Node("Fades", 0, 0, 20, 20, R"(, "Image": {}, "CanvasGroup": {})" + Tween("TweenAlpha", "ControlShow", "0", "1") + Tween("TweenAlpha", "ControlHide", "1", "0")),
    Node("Turns", 30, 0, 20, 20, R"(, "Image": {})" + Tween("TweenRotation", "ControlShow", "[0, 0, 0]", "[0, 0, 90]") + Tween("TweenRotation", "ControlHide", "[0, 0, 90]", "[0, 0, 0]")),
    Node("Digits", 60, 0, 60, 20, R"(, "AdvancedText": {"font": "Main.ttf", "fontSize": 20})"),
    Node("Both", 0, 130, 40, 20, R"(, "Image": {}, "ToggleEx": {"nodeShow": "Safe/More/Both/On", "nodeHide": "Safe/More/Both/Off"})",
         {Node("On", 0, 0, 9, 9, R"(, "Image": {})"), Node("Off", 20, 0, 9, 9, R"(, "Image": {})"), Text("Text")}),
    Node("Sheen", 130, 130, 90, 20, R"(, "Text": {"font": "Main.ttf", "fontSize": 20, "text": "sheen"}, "Outline": {}, "Gradient": {})"),
    Node("Money", 260, 130, 90, 20, R"(, "Text": {"font": "Main.ttf", "fontSize": 20})"),
    Node("Part", 400, 130, 20, 20, R"(, "LazyLoadPrefab": {})"),
    Node("Rolls", 530, 130, 90, 20, R"(, "Text": {"font": "Main.ttf", "fontSize": 20}, "NumberRoller": {})"),
    Node("Push", 130, 250, 40, 40, R"(, "Image": {}, "Button": {}, "UIButtonOffset": {"pressed": [5, 5, 0]}, "UIButtonRotation": {}, "UIButtonScale": {})"),
    Node("Smooth", 260, 250, 40, 20, R"(, "Image": {}, "Slider": {"fillRect": "Safe/More/Smooth/Fill"})", {Node("Fill", 0, 0, 10, 10, R"(, "Image": {})")}),
    Node("Intro", 400, 250, 20, 20, R"(, "Image": {}, "UIEffectCrossFadeAlpha": {})"),
    Node("Grows", 430, 250, 20, 20, R"(, "Image": {}, "UIEffectCrossFadeScale": {})"),
    Node("Local", 460, 250, 20, 20, R"(, "Image": {}, "LocalizeControl": {"LanguageFlag": 2})"),
    Node("Simple", 490, 250, 20, 20, R"(, "Image": {})")});
// The names are used elsewhere: Controllers binds by them, paths in the components start with
// "Safe/", Opening looks for "Safe", and kMoving lists cards by name. A new card needs a free
// place in the grid, and 0 to 29 are taken; Spark and More lie over the others.
const string kScreen = Thing("", kCanvas, {
    Thing("Safe", R"("RectTransform": {"anchorMin": [0, 0], "anchorMax": [1, 1], "size": [0, 0]}, "UIAdapter": {})", {
    Card(0, "Title", R"("Image": {}, "CanvasGroup": {})" + Tween("TweenAlpha", "OnShow", "0", "1") + Tween("TweenAlpha", "OnHide", "1", "0"),
         {Text("Text")}),
    Card(1, "Icon", R"("LazyLoadImage": {})"),
    Card(2, "Photo", R"("RawImage": {}, "LazyImageLoader": {})"),
    Card(3, "Go", R"("Image": {}, "Button": {})",
         {Text("Label1"), Text("Label2", 30), Node("numkuang", 100, 0, 30, 30, R"(, "Image": {})"), Text("num", 60)}),
    Card(4, "Bar", R"("Image": {}, "Slider": {"fillRect": "Safe/Bar/Fill", "maxValue": 4, "wholeNumbers": true})",
         {Node("Fill", 0, 0, 10, 10, R"(, "Image": {"color": "#ff0000"})")}),
    Card(5, "Rewards", R"("GridLayoutGroup": {"cellSize": [40, 30]}, "LayoutTweenConfig": {},
                          "LayoutItemRemoveTweenConfig": {"TweenData": {"bAlpha": true}})", {Node("Template", 0, 0, 40, 30, "", kItem)}),
    Scroller(6, "Tiles", "ScrollRect", R"(, "GridLayoutGroup": {"cellSize": [70, 30]})" + kFits, {Node("Template", 0, 0, 70, 30, "", kItem)}),
    Scroller(7, "Slow", "ScrollRect", R"(, "VerticalLayoutGroup": {})" + kFits, {Node("Template", 0, 0, 70, 30, "", kItem)}),
    Scroller(8, "Chat", "UIScrollRect", R"(, "VerticalLayoutGroup": {"childControlHeight": false, "childForceExpandHeight": false})",
             {Node("Template", 0, 0, 70, 30, "", kItem)}),
    Scroller(9, "Rows", "ScrollRect", R"(, "LayoutItemRemoveTweenConfig": {})", {Node("Template0", 0, 0, 150, 30, "", kItem), Node("Template1", 0, 0, 70, 30, "", kItem)}),
    Scroller(10, "Tree", "ScrollRect", R"(, "LayoutItemRemoveTweenConfig": {})", {Text("Template0"), Text("Template1")}),
    Card(11, "Tabs", R"("ToggleGroup": {})", {Tab("A", 0), Tab("B", 50), Tab("C", 100)}),
    Card(12, "Shelf", R"("RectMask2D": {})",
         {Node("Drawer", 150, 0, 100, 100, R"(, "Image": {})" + Tween("TweenPosition", "ControlShow", "[150, 0, 0]", "[10, 0, 0]") +
                                           Tween("TweenPosition", "ControlHide", "[10, 0, 0]", "[150, 0, 0]"))}),
    Card(13, "Look", R"("UIState": {"defaults": ["Safe/Look/Lock"], "runtimeStates": [)" + Look("locked", "#ff0000", R"("stateEnable": [{"gameObject": "Safe/Look/Lock"}],)") + ", " +
                     Look("open", "#00ff00", "") + ", " +
                     Look("leaves", "#0000ff", R"("stateTween": [{"tweener": "Safe/Look/Lock", "playFinishHide": true}],)") + ", " +
                     Look("returns", "#ffff00", R"("stateTween": [{"tweener": "Safe/Look/Lock", "isTweenForwardOrReverse": false}],)") + ", " +
                     Look("stands", "#ff00ff", R"("statePos": [{"gameObject": "Safe/Look/Lock", "anchoredPosition": [9, 9, 0], "sizeDelta": [30, 30]}],)") + "]}",
         {Node("Lock", 0, 0, 40, 40, R"(, "LazyLoadImage": {}, "TweenScale": {"duration": 0.5, "to": [0, 0, 0], "enabled": false})"), Text("Word", 50)}),
    Card(14, "Numbers", R"("Image": {})", {Text("Time"), Text("Sum", 30)}),
    Card(15, "Note", R"("AdvancedText": {"font": "Main.ttf", "fontSize": 20}, "LazyImageLoader": {"imageFontName": "Symbols.prefab"})"),
    Card(16, "Greeting", R"("LazyLoadText": {"fontSize": 20})"),
    Card(17, "Choice", R"("Image": {}, "Dropdown": {"template": "Safe/Choice/List", "captionText": "Safe/Choice/Text",
           "itemText": "Safe/Choice/List/Item/Text", "options": [{"text": "one"}, {"text": "two"}, {"text": "three"}]})",
         {Text("Text"), Node("List", 0, 30, 140, 90, R"(, "Image": {})",
                             {Node("Item", 0, 0, 140, 30, R"(, "Image": {}, "Toggle": {})", {Text("Text")})})}),
    Card(18, "Ring", R"("ScrollEllipse": {"r": 30, "longR": 60})",
         {Thing("Template", R"("RectTransform": {"size": [40, 40]}, "Image": {}, "Button": {})", {Text("Text")})}),
    Card(19, "Dot", R"("Image": {})", {Text("RedDotCount"), Text("RedDotMore", 30)}),
    Card(20, "Few", R"("VerticalLayoutGroup": {})", {Node("Template", 0, 0, 40, 30, "", kItem)}),
    Card(21, "Mails", R"("HorizontalLayoutGroup": {})", {Node("Template", 0, 0, 40, 30, "", kItem)}),
    Card(22, "Pages", R"("RectMask2D": {}, "EmptyGraphic": {}, "ScrollPage": {"pageToggle": "Safe/Pages/Dots/Dot"},
                         "ScrollRect": {"content": "Safe/Pages/Content", "vertical": false, "inertia": false})",
         {Node("Content", 0, 0, 500, 50, R"(, "Image": {})", {Text("Text")}),
          Node("Dots", 0, 50, 100, 20, R"(, "ToggleGroup": {}, "HorizontalLayoutGroup": {})",
               {Node("Dot", 0, 0, 20, 20, R"(, "Toggle": {"graphic": "Safe/Pages/Dots/Dot/On"})", {Node("On", 0, 0, 9, 9, R"(, "Image": {})")})})}),
    Card(23, "News", R"("RectMask2D": {})", {Text("Line")}),
    Card(24, "Sign", R"("TextMesh": {"font": "Main.ttf", "fontSize": 20, "bestFit": true, "maxSize": 30})"),
    Card(25, "Edge", R"("Image": {})", {Thing("Inside", R"("RectTransform": {"size": [0, 0]}, "Image": {}, "UISafeArea": {})")}),
    Card(26, "Wide", R"("Image": {})" + Tween("TweenWidth", "ControlShow", "20", "90") + Tween("TweenWidth", "ControlHide", "90", "20")),
    Card(27, "Mask", R"("Image": {})"),
    Card(28, "Name", R"("Image": {}, "InputField": {"textComponent": "Safe/Name/Text", "placeholder": "Safe/Name/Hint"})",
         {Text("Text"), Node("Hint", 0, 0, 140, 30, R"(, "Text": {"font": "Main.ttf", "text": "name"})")}),
    Card(29, "Fixed", R"("FixedSizeText": {"font": "Main.ttf", "fontSize": 20, "bestFit": true, "maxSize": 50})"),
    Node("Spark", 90, 90, 10, 10), kMore})});
string Spark(int order) {
  auto part = [](const char* name, int order) {
    // The order of Low is a parameter, so that Spark0 and Spark1 differ in one number which the
    // picture shows. Top is the same in both.
    return Thing(name, Format(R"("SpriteRenderer": {{}}, "EffectOrder": {{"CustomOrder": {0}}})", order));
  };
  return Thing("", R"("Animation": {})", {part("Low", order), part("Top", 7)});
}

// Panels that go by what they hold, by the screen, or by names.
const string kBoth = R"(, "ContentSizeFitter": {"horizontalFit": "PreferredSize", "verticalFit": "PreferredSize"})",
             kWord = R"(, "LazyLoadText": {"fontName": "Main.ttf", "fontSize": 20})", kPicture = R"(, "LazyLoadImage": {"spriteName": "icon1.png"})";
// Much here has no size of its own and gets it from texts, pictures and layouts, so a layout that
// comes a frame late is seen as a hop by FirstFrames. StillUI writes into the texts called Word
// and Rich; the others keep what their component gives them.
const string kStill = Thing("", kCanvas, {
    Thing("Safe", R"("RectTransform": {"anchorMin": [0, 0], "anchorMax": [1, 1], "size": [0, 0]}, "UIAdapter": {})", {
    Card(0, "Bubble", R"("Image": {}, "VerticalLayoutGroup": {})" + kBoth, {
         Node("Word", 0, 0, 0, 0, kWord),
         Node("Rich", 0, 0, 0, 0, R"(, "AdvancedText": {"font": "Main.ttf", "fontSize": 20}, "LazyImageLoader": {"imageFontName": "Symbols.prefab"})"),
         Node("Row", 0, 0, 0, 0, R"(, "Image": {}, "HorizontalLayoutGroup": {})" + kBoth, {Node("Word", 0, 0, 0, 0, kWord), Node("Icon", 0, 0, 0, 0, R"(, "LayoutElement": {"preferredWidth": 30})" + kPicture)})}),
    Card(1, "Wide", R"("Image": {}, "HorizontalLayoutGroup": {}, "ContentSizeFitterEx": {"horizontalFit": "PreferredSize", "minSize": [50, 10], "padding": [9, 0]})", {Node("Word", 0, 0, 0, 0, kWord)}),
    Card(2, "Arc", R"("CurveLayoutGroup": {"cellSize": [20, 20], "radiusValue": 40})", {Node("A", 0, 0, 9, 9, kPicture), Node("B", 0, 0, 9, 9, kPicture)}),
    Card(3, "Snake", R"("CustomGridLayoutGroup": {"cellSize": [20, 20], "row": 2})", {Node("A", 0, 0, 9, 9, kPicture), Node("B", 0, 0, 9, 9, kPicture), Node("C", 0, 0, 9, 9, kPicture)}),
    Card(4, "Bag", R"("BagTipsGridLayoutGroup": {"cellSize": [20, 20], "tipsIndex": 1, "customHeight": 30})", {Node("A", 0, 0, 9, 9, kPicture), Node("B", 0, 0, 9, 9, kPicture)}),
    Card(5, "Heat", R"("Image": {}, "Slider": {"value": 0.7}, "UISliderColors": {"target": "Safe/Heat", "colors": ["#ff0000", "#00ff00", "#0000ff"]})"),
    Card(6, "Photo", R"("RawImage": {}, "LazyImageLoader": {"rawImageName": "photo2.png"}, "RawImageSizeFitter": {})"),
    Card(7, "Switch", R"("Image": {}, "ToggleEx": {"nodeShow": "Safe/Switch/On", "nodeHide": "Safe/Switch/Off"})", {Node("On", 0, 0, 30, 30, kPicture), Node("Off", 40, 0, 30, 30, kPicture)}),
    Card(8, "Variant", R"("TextMesh": {"font": "Main.ttf", "fontSize": 20, "text": "variant"}, "TextVariant": {"LangVariants": [{"SizeDelta": [90, 40], "FontSize": 12}]})"),
    Card(9, "Notch", R"("Image": {}, "SuperWideScreenFitter": {})"),
    Card(10, "Stretched", R"("Image": {}, "UIAnchorAdapter": {"ModifyAspectRatio": 2})"),
    Card(11, "Key", R"("Text": {"font": "Main.ttf", "fontSize": 20}, "LanguageText": {"Key": "hello"})"),
    Card(12, "Asks", R"("VerticalLayoutGroup": {})", {Node("Like", 0, 0, 0, 0, R"(, "Image": {}, "LayoutContentSizeFitter": {"horizontalFit": "PreferredSize", "verticalFit": "PreferredSize", "rectTrans": "Safe/Key"})"), Node("Word", 0, 0, 0, 0, kWord)}),
    Card(13, "Pages", R"("RectMask2D": {}, "EmptyGraphic": {}, "ScrollPage": {"pageToggle": "Safe/Pages/Dots/Dot"}, "ScrollRect": {"content": "Safe/Pages/Content", "vertical": false, "inertia": false})",
         {Node("Content", 0, 0, 300, 50, R"(, "GridLayoutGroup": {"cellSize": [150, 50]})" + kBoth, {Node("A", 0, 0, 9, 9, kPicture), Node("B", 0, 0, 9, 9, kPicture)}),
          Node("Dots", 0, 50, 100, 20, R"(, "ToggleGroup": {}, "HorizontalLayoutGroup": {})", {Node("Dot", 0, 0, 20, 20, R"(, "Image": {}, "Toggle": {})")})}),
    Card(14, "Strip", R"("ScrollView3D": {"cellWidth": 60, "yFixedPositionValue": 0, "scaleCurve": {"keys": [[0, 1, 0, 0], [1, 1, 0, 0]]}, "positionCurve": {"keys": [[0, 0, 1, 1], [1, 1, 1, 1]]}})",
         {Node("A", 0, 0, 60, 40, R"(, "Button": {})" + kPicture), Node("B", 0, 0, 60, 40, R"(, "Button": {})" + kPicture)}),
    Card(15, "Part", R"("LazyLoadPrefab": {"prefabName": "Part.prefab"})"),
    Card(16, "Shade", R"("UIEffectBlack": {})"),
    Card(17, "Cut", R"("Image": {}, "Mask": {})", {Node("Icon", 0, 0, 60, 60, kPicture)}),
    Card(18, "Spaced", R"("Text": {"font": "Main.ttf", "fontSize": 20, "text": "spaced"}, "TextSpacing": {}, "Gradient": {}, "Outline": {})"),
    Card(19, "Press", R"("Image": {}, "Button": {}, "UIButtonScale": {})", {Node("Word", 0, 0, 90, 30, kWord)})})});
// clang-format on

// ---- What it is told.

class Item : public GameTextComponent {
 public:
  void Show(int data) {
    // Lists use their entries again for other data, so the image is made at the first call and
    // kept for later ones.
    if (!icon) icon = Make<GameImage>("Icon");
    Text(Format("no {0}", data));
    // There are three icons, hence the remainder: 7 shows "no 7" with icon1.
    icon->Sprite(Format("icon{0}", data % 3));
  }
  Ptr<GameImage> icon;
};

// The logic of the large screen. Controllers ties names in kScreen to the members, OnInit connects
// the callbacks, and OnShow tells the screen all that is in told and fills its lists from data. A
// screen made anew therefore reaches the state of one that has lived through the history, which is
// what the comparison rests on.
struct ScreenUI : UILogicBase {
  void Controllers(UIControllerList& ui) override {
    ui("Title", title);
    ui("Icon", icon);
    ui("Photo", photo);
    ui("Go", go);
    ui("Bar", bar);
    ui("Rewards", rewards);
    // Several cards have a child "Content", so these are named together with their card.
    ui("Tiles:Content", tiles);
    ui("Slow:Content", slow);
    ui("Chat:Content", chat);
    ui("Rows:Content", rows);
    ui("Tabs:A", tabs[0]);
    ui("Tabs:B", tabs[1]);
    ui("Tabs:C", tabs[2]);
    ui("Drawer", drawer);
    ui("Look", look);
    ui("Time", time);
    ui("Sum", sum);
    ui("Note", note);
    ui("Greeting", greeting);
    ui("Choice", choice);
    ui("Ring", ring);
    ui("Dot", dot);
    ui("Tree:Content", tree);
    ui("Few", few);
    ui("Mails", mails);
    ui("Pages", pages);
    ui("Line", news);
    ui("Sign", sign);
    ui("Wide", wide);
    ui("Mask", mask);
    ui("Name", name);
    ui("Fixed", fixed);
    ui("Spark", spark);
    ui("Fades", fades);
    ui("Turns", turns);
    ui("Digits", digits);
    ui("Both", both);
    ui("Sheen", sheen);
    ui("Money", money);
    ui("Part", part);
    ui("Rolls", rolls);
    ui("Smooth", smooth);
    ui("Simple", simple);
  }
  void OnInit() override;
  void OnShow(const std::any& param) override;

  Ptr<GameLabel> title, greeting, fixed;
  Ptr<GameInputField> name;
  Ptr<GameRichText> note;
  Ptr<GameImage> icon;
  Ptr<GameTexture> photo;
  Ptr<GameIndicateButton> go;
  Ptr<GameProgressBar> bar;
  // The index is the value of the telling "tab", and what Hear reports for it.
  Ptr<GameToggleButton> tabs[3];
  Ptr<GamePanelExpander> drawer;
  Ptr<GameUIState> look;
  Ptr<GameCountDown> time;
  Ptr<GameJumpNumber> sum;
  Ptr<GameDropdown> choice;
  Ptr<SlgGame::UIRedDot> dot;
  Ptr<GameUIContainer> rewards;
  Ptr<GameTileLoop> tiles;
  Ptr<GameTileLoopPer> slow;
  Ptr<GameTileLoop2> chat;
  Ptr<GameListLoop> rows;
  Ptr<GameUITree> tree;
  Ptr<GameScrollEllipse> ring;
  Ptr<GameUIContainerPer> few;
  Ptr<GameTilePerUpdate> mails;
  Ptr<GameScrollPage> pages;
  Ptr<GameTextScroll> news;
  Ptr<GameTextMesh> sign;
  Ptr<GamePanelTweenWidth> wide;
  Ptr<GameColorMaskImage> mask;
  Ptr<GameUIEffect> spark;
  Ptr<GamePanelAplha> fades;
  Ptr<GamePanelTweenRotation> turns;
  Ptr<GameAdvancedCountDown> digits;
  Ptr<GameToggleEx> both;
  Ptr<GameColorLabel> sheen;
  Ptr<GameCurrencyJumpNumber> money;
  // Held as plain components; their tellings fetch LazyLoadPrefab and NumberRoller from them.
  Ptr<GameUIComponent> part, rolls;
  Ptr<SlgGame::GameSmoothProgressBar> smooth;
  Ptr<SlgGame::UISimapleRedDot> simple;
};
// The name has to match a file that History hands over under "ui/", as ShowUI is called with it.
REGISTER_UI("Fuzzed.prefab", ScreenUI);
REGISTER_UI("Other.prefab", UILogicBase);

// Tellings with five values use these as an index, so there must be no fewer than five. The
// "[coin]" is the value that Symbols.prefab ties to icon1.png.
const char* const kWords[] = {"", "[coin] 20", "two\nlines", "a <b>bold</b> <color=#00ff00>green</color> word with a [coin]",
                              "a rather long line with a <a href=shop>link to a shop</a> that has to be broken"};
int said;  // where its words begin
struct StillUI : UILogicBase {
  void OnShow(const std::any& param) override {
    UILogicBase::OnShow(param);
    Say();
  }
  void Say() {
    // The argument true takes in texts that are inactive. The counter runs on from text to text
    // and from call to call: starting at 7 the first gets word 2, the next word 3, and after word
    // 4 comes word 0.
    for (auto* text : Root()->GetComponentsInChildren<host::Text>(true))
      if (text->Name() == "Word" || text->Name() == "Rich") text->text(kWords[size_t(said++) % std::size(kWords)]);
  }
};
REGISTER_UI("Still.prefab", StillUI);

// It lies outside the screen, so it outlasts closing, destroying and restarting. What changes
// while no screen is there arrives with the next OnShow.
std::vector<int> data;  // of all its lists

void FillRewards(ScreenUI& ui) {
  // This list has no callback for its entries, so they are filled by hand. The size is set first
  // because the loop goes by the children and uses their index in data.
  ui.rewards->EnsureSize<Item>(int(data.size()));
  for (int i = 0; i < ui.rewards->ChildCount(); ++i) ui.rewards->GetChild<Item>(i)->Show(data[size_t(i)]);
}
// Here the size is enough: the entries get their content through onUpdateItem, set in OnInit. The
// same goes for FillSlow.
void FillTiles(ScreenUI& ui) { ui.tiles->EnsureSize<Item>(int(data.size())); }
void FillSlow(ScreenUI& ui) { ui.slow->EnsureSize<Item>(int(data.size())); }
void FillChat(ScreenUI& ui) {
  // The chat keeps its own data, so without this the things would be added to the old ones.
  ui.chat->RemoveAll();
  for (int one : data) ui.chat->AddData(std::make_shared<int>(one));
}
bool rowLeaves;  // slowly
void FillRows(ScreenUI& ui) {
  ui.rows->Clear();
  // Clear takes the leaving row away as well, so rows and data agree again and single changes may
  // follow.
  rowLeaves = false;
  // The remainder picks the template: even things get the wide Template0, odd ones the narrow
  // Template1.
  for (int one : data) ui.rows->AddItem(one % 2);
}
void FillFew(ScreenUI& ui) {
  // OnInit gives this list a callback for added entries and none for updated ones. Emptying it
  // first makes all of them new, so that each shows its present data.
  ui.few->Clear();
  ui.few->EnsureSize<Item>(int(data.size()));
}
void FillMails(ScreenUI& ui) { ui.mails->EnsureSize<Item>(int(data.size())); }
// A leaf for each thing, on one of three branches.
int openBranch;
// The branches are reached through the parent of the first node, so the tree must not be empty. 7
// belongs to branch 1.
GameTreeNode::Ptr BranchOf(ScreenUI& ui, int one) { return ui.tree->GetFirst()->Parent->Children[size_t(one % 3)]; }
void FillTree(ScreenUI& ui) {
  ui.tree->Clear();
  // The three branches come first, even with no data, since BranchOf counts on them while the
  // leaves are added.
  for (int branch = 0; branch < 3; ++branch) ui.tree->AddNode({}, 0, branch);
  for (int one : data) ui.tree->AddNode(BranchOf(ui, one), 1, one);
  // Unfolding comes last, when the leaves are there. openBranch outlasts the tree, so a refilled
  // one has the same branch open.
  ui.tree->SetNodeExpandAndRefresh(BranchOf(ui, openBranch), true);
}
void ChangeTree(ScreenUI& ui, int at, int one, bool more) {
  // A screen whose tree was never filled has no branches to change. As data is up to date already,
  // filling it does the whole work.
  if (!ui.tree->GetFirst()) return FillTree(ui);
  const auto branch = BranchOf(ui, one);
  // Turns the place in data into the place within the branch by counting the kin before it. With
  // 3, 4, 6, 9 and at = 2, the 6 has just the 3 before it in branch 0, so it is leaf 1. What lies
  // before the place is the same before and after the change, so this holds for removal too.
  const auto leaf = std::count_if(data.begin(), data.begin() + at, [one](int other) { return other % 3 == one % 3; });
  if (more) {
    ui.tree->InsertNode(branch, int(leaf), 1, one);
    return ui.tree->RefreshAll();
  }
  const auto gone = branch->Children[size_t(leaf)];
  // Both ways of removing get their turn: at once for odd places, with a tween for even ones.
  at % 2 ? ui.tree->RemoveLeafNodeAndRefresh(gone) : ui.tree->RemoveItemWithTween(gone);
}
// OnShow and Step::Fill go through this table, so a list that is missing here would keep old
// entries.
constexpr void (*kFill[])(ScreenUI&) = {FillRewards, FillTiles, FillSlow, FillChat, FillRows, FillFew, FillMails, FillTree};

// One thing more or less, or another one in its place.
enum class Change { More, Less, Other };
// Called when data has changed already: at is the place of the change, and changed is the new
// thing or, for Less, the one that is gone. Lists that can change a single entry do so; the others
// are filled again.
void ChangeLists(ScreenUI& ui, int at, int changed, Change change) {
  FillSlow(ui);
  FillFew(ui);
  FillMails(ui);
  // Another thing may belong to another branch: 4 replaced by 5 moves from branch 1 to branch 2.
  // So the tree is filled anew in that case.
  change == Change::Other ? FillTree(ui) : ChangeTree(ui, at, changed, change == Change::More);
  if (change == Change::Less) {
    // The entry shrinks away first; when it is gone, the callback writes the present data into
    // those that remain.
    ui.rewards->RemoveChildWithTween(at, true, {ui.rewards, [&ui] { FillRewards(ui); }});
    ui.tiles->RemoveOneData();
    ui.chat->RemoveAt(at);
    // While a row is still leaving, the list has one row more than data and the places don't
    // match. Filling it anew ends that.
    if (rowLeaves) return FillRows(ui);
    if (at % 2) return ui.rows->RemoveItem(at);
    // Set before the call, because the callback ends in FillRows, which resets it. Set afterwards,
    // it would stay on if the callback came at once.
    rowLeaves = true;
    return ui.rows->RemoveItemWithTween(at, {ui.rows, [&ui] { FillRows(ui); }});
  }
  FillRewards(ui);
  // Reached for More and Other, where data has a thing at this place.
  auto one = std::make_shared<int>(data[size_t(at)]);
  if (change == Change::More) {
    ui.tiles->AddOneData<Item>();
    ui.chat->Insert(at, one);
  } else {
    ui.tiles->DataCount(int(data.size()));
    ui.chat->SetData(at, one);
  }
  if (rowLeaves) return FillRows(ui);
  // A row can't change its template, so another thing is a removal and an insertion: 4 replaced by
  // 7 goes from Template0 to Template1. For More the insertion alone is done.
  if (change == Change::Other) ui.rows->RemoveItem(at);
  ui.rows->InsertItem(*one % 2, at);
}

// The number comes from Below(40) whatever the length of the list, so these calls also meet places
// beyond the end and empty lists. For the smooth one it is turned into a part of the way, 20
// giving 0.5.
constexpr void (*kScroll[])(ScreenUI&, int) = {
    [](ScreenUI& ui, int to) { ui.tiles->ScrollTo(to); },
    [](ScreenUI& ui, int to) { ui.tiles->ScrollToIndex(to); },
    [](ScreenUI& ui, int to) { ui.slow->ScrollToIndex(to); },
    [](ScreenUI& ui, int to) { ui.slow->SmoothScrollToPosition({0, float(to) / 40}, 0.5f, host::Clock::Time()); },
    [](ScreenUI& ui, int to) { ui.chat->JumpTo(to); },
    [](ScreenUI& ui, int to) { ui.rows->ScrollToItem(to); },
    [](ScreenUI& ui, int to) { ui.rows->ScrollToItemMin(to); },
    [](ScreenUI& ui, int) { ui.rows->ScrollToEnd(); },
    [](ScreenUI& ui, int) { ui.tree->ScrollToEnd(); },
};

// All else that it is told is one of so many values.
struct Telling {
  // Shown in the story of a history, and the key by which Hear finds the entry.
  const char* what;
  // The value told is from 0 to one less than this. Many tellings use it as an index into kWords,
  // kColors or kLooks, so it must not exceed their length.
  int values;
  // A plain function pointer: the screen comes as an argument, so one entry serves whichever
  // screen is there at the time.
  void (*tell)(ScreenUI& ui, int value);
};
// The control is a pointer to a member, given as a template argument, so each one yields a
// function of its own that fits into Telling.
template <auto Control>
void Show(ScreenUI& ui, int value) {
  (ui.*Control)->Visible(value);
}
template <auto Control, auto Fill>
void ShowList(ScreenUI& ui, int value) {
  (ui.*Control)->Visible(value);
  // A list that appears is filled from the present data; hiding it leaves its entries as they are.
  if (value) Fill(ui);
}
void SizeRing(ScreenUI& ui, int value) {
  // The values 0 to 4 give one to five entries, so the ring is never empty here. The start index
  // is set again after each change of size, before the scrolling starts.
  ui.ring->EnsureSize<GameTextComponent>(value + 1);
  for (int i = 0; i <= value; ++i) ui.ring->GetChild<GameTextComponent>(i)->Text(std::to_string(i));
  ui.ring->SetStartIndex(0);
  ui.ring->StartScroll();
}
// Each page has a dot with a Toggle. With three pages and the template that makes 4 toggles, so 3
// is returned, and the telling "page" leaves out places that don't exist.
int PagesOf(ScreenUI& ui) { return int(ui.pages->GetComponents<host::Toggle>().size()) - 1; }  // but the template
// These are the state names in the card "Look"; the place in this array is the value told.
const char* const kLooks[] = {"locked", "open", "leaves", "returns", "stands"};
// The first is also the fixed second colour of the sign's gradient. The last is half transparent,
// so a lost alpha can be seen.
const host::Color kColors[] = {{1, 1, 1, 1}, {1, 0, 0, 1}, {0, 0, 1, 0.5f}};
// The entries are known by their address in told and by their name in Hear, so renaming one means
// changing OnInit too. Play remembers them in this order, so the first opening tells them from top
// to bottom.
const Telling kTellings[] = {
    {"title's text", 5, [](ScreenUI& ui, int value) { ui.title->Text(kWords[value]); }},
    {"title's size", 3, [](ScreenUI& ui, int value) { ui.title->FontSize(14 + 8 * value); }},
    {"title's colour", 3, [](ScreenUI& ui, int value) { ui.title->Color(kColors[value]); }},
    {"title's alignment", 9, [](ScreenUI& ui, int value) { ui.title->Alignment(host::TextAnchor(value)); }},
    {"note's text", 5, [](ScreenUI& ui, int value) { ui.note->Text(kWords[value]); }},
    {"greeting's key", 3, [](ScreenUI& ui, int value) { ui.greeting->SetLanguageParams(Format("key{0}", value), value); }},
    {"icon's picture", 3, [](ScreenUI& ui, int value) { ui.icon->Sprite(Format("icon{0}", value)); }},
    {"icon's colour", 3, [](ScreenUI& ui, int value) { ui.icon->Color(kColors[value]); }},
    {"icon greyed", 2, [](ScreenUI& ui, int value) { ui.icon->SetGray(value); }},
    {"photo's picture", 3, [](ScreenUI& ui, int value) { ui.photo->TextureName(Format("photo{0}.png", value)); }},
    {"photo greyed", 2, [](ScreenUI& ui, int value) { ui.photo->SetGray(value); }},
    {"button enabled", 2, [](ScreenUI& ui, int value) { ui.go->GrayEnable(value); }},
    {"button looks enabled", 2, [](ScreenUI& ui, int value) { ui.go->ShowEnable(value); }},
    {"button's number", 3, [](ScreenUI& ui, int value) { ui.go->ShowSign(value, value * 7); }},
    {"bar runs to", 5, [](ScreenUI& ui, int value) { ui.bar->TweenValueWithTime(float(value), 0.5f); }},
    {"bar's value", 5,
     [](ScreenUI& ui, int value) {
       // A run that is still going would write over the value in the next frame.
       ui.bar->StopTween();
       ui.bar->Value(float(value));
     }},
    {"tab", 3, [](ScreenUI& ui, int value) { ui.tabs[value]->Checked(true); }},
    {"last tab reacts", 2, [](ScreenUI& ui, int value) { ui.tabs[2]->Enabled(value); }},
    {"drawer unfolds", 2, [](ScreenUI& ui, int value) { value ? ui.drawer->Expand() : ui.drawer->Collapse(); }},
    {"drawer unfolds at once", 2, [](ScreenUI& ui, int value) { ui.drawer->SetExpaned(value); }},
    {"look", 5, [](ScreenUI& ui, int value) { ui.look->SetState(kLooks[value]); }},
    {"fades", 2, [](ScreenUI& ui, int value) { value ? ui.fades->Expand() : ui.fades->Collapse(); }},
    {"turns", 2, [](ScreenUI& ui, int value) { value ? ui.turns->Expand() : ui.turns->Collapse(); }},
    {"digits run from", 3,
     [](ScreenUI& ui, int value) {
       // The seconds are set before the start, since StartRun takes no number.
       ui.digits->countDownSecond = float(value);
       ui.digits->StartRun();
     }},
    {"both", 2, [](ScreenUI& ui, int value) { ui.both->Checked(value); }},
    {"both's text", 5, [](ScreenUI& ui, int value) { ui.both->Text(kWords[value]); }},
    {"sheen's edge", 3, [](ScreenUI& ui, int value) { ui.sheen->OutlineColor(kColors[value]); }},
    {"sheen's top", 3, [](ScreenUI& ui, int value) { ui.sheen->TopColor(kColors[value]); }},
    {"sheen greyed", 2, [](ScreenUI& ui, int value) { ui.sheen->SetGray(value); }},
    {"money", 3, [](ScreenUI& ui, int value) { ui.money->StartRun(2, {"", "K", "M"}, 0, 1500 * value); }},
    {"part", 2,
     [](ScreenUI& ui, int value) { ui.part->GetComponent<VkGUI::LazyLoadPrefab>()->PrefabName(value ? "Part.prefab" : ""); }},
    {"rolls to", 3,
     [](ScreenUI& ui, int value) {
       ui.rolls->GetComponent<NumberRoller>()->RollingNumberInTime(ui.rolls->gameObject, 0, 70 * value, 0.5f, false);
     }},
    {"smooth", 2, [](ScreenUI& ui, int value) { value ? ui.smooth->StartPlay(1, 1) : ui.smooth->StopPlay(); }},
    {"fades shown", 2, Show<&ScreenUI::fades>},
    {"turns shown", 2, Show<&ScreenUI::turns>},
    {"both shown", 2, Show<&ScreenUI::both>},
    {"money shown", 2, Show<&ScreenUI::money>},
    {"part shown", 2, Show<&ScreenUI::part>},
    {"rolls shown", 2, Show<&ScreenUI::rolls>},
    {"effect", 2, [](ScreenUI& ui, int value) { ui.spark->PrefabName(Format("Spark{0}.prefab", value)); }},
    {"effect's size", 3, [](ScreenUI& ui, int value) { ui.spark->SetScale(float(value + 1)); }},
    {"effect cut by masks", 2, [](ScreenUI& ui, int value) { ui.spark->Maskable(value); }},
    {"effect shown", 2, Show<&ScreenUI::spark>},
    {"time runs from", 3, [](ScreenUI& ui, int value) { ui.time->StartRun(value, ECountDownOpt::SecondValid); }},
    {"time stands", 3, [](ScreenUI& ui, int value) { ui.time->StopAndSetText(kWords[value]); }},
    {"sum runs to", 3, [](ScreenUI& ui, int value) { ui.sum->StartRun(0, value * 1000); }},
    {"choice", 3, [](ScreenUI& ui, int value) { ui.choice->Value(value); }},
    {"dot's count", 4, [](ScreenUI&, int value) { SlgGame::RedDotManager::Inst().Category("fuzzed").SetCount(value * 40 - 1); }},
    {"tree's branch", 3,
     [](ScreenUI& ui, int value) {
       // Kept outside the tree, so that later fillings and a screen made anew open the same
       // branch.
       openBranch = value;
       FillTree(ui);
     }},
    {"ring's size", 5, SizeRing},
    {"ring's middle", 3, [](ScreenUI& ui, int value) { ui.ring->ScrollTo(value); }},
    {"pages", 3, [](ScreenUI& ui, int value) { ui.pages->SetPageCount(value + 1); }},
    {"page", 3, [](ScreenUI& ui, int value) { value < PagesOf(ui) ? ui.pages->ScrollToPage(value) : void(); }},
    {"news", 5,
     [](ScreenUI& ui, int value) {
       ui.news->Text(kWords[value]);
       ui.news->StartRun(1);
     }},
    {"sign's text", 5, [](ScreenUI& ui, int value) { ui.sign->Text(kWords[value]); }},
    {"sign's size", 3, [](ScreenUI& ui, int value) { ui.sign->GameTextComponent::FontSize(14 + 8 * value); }},
    {"sign's gradient", 3, [](ScreenUI& ui, int value) { ui.sign->SetColorGradient(kColors[value], kColors[0]); }},
    {"panel is wide", 2, [](ScreenUI& ui, int value) { value ? ui.wide->Expand() : ui.wide->Collapse(); }},
    {"mask's progress", 5, [](ScreenUI& ui, int value) { ui.mask->SetMaskProgress(float(value) / 4); }},
    {"mask's colour", 3, [](ScreenUI& ui, int value) { ui.mask->SetMaskColor(kColors[value]); }},
    {"name", 5, [](ScreenUI& ui, int value) { ui.name->SetTextWithoutNotify(kWords[value]); }},
    {"name can be written", 2, [](ScreenUI& ui, int value) { ui.name->Editable(value); }},
    {"fixed text", 5, [](ScreenUI& ui, int value) { ui.fixed->Text(kWords[value]); }},
    {"fixed text's size", 3, [](ScreenUI& ui, int value) { ui.fixed->FontSize(14 + 8 * value); }},
    {"name shown", 2, Show<&ScreenUI::name>},
    {"sign shown", 2, Show<&ScreenUI::sign>},
    {"pages shown", 2, Show<&ScreenUI::pages>},
    {"few shown", 2, ShowList<&ScreenUI::few, FillFew>},
    {"title shown", 2, Show<&ScreenUI::title>},
    {"note shown", 2, Show<&ScreenUI::note>},
    {"greeting shown", 2, Show<&ScreenUI::greeting>},
    {"photo shown", 2, Show<&ScreenUI::photo>},
    {"button shown", 2, Show<&ScreenUI::go>},
    {"bar shown", 2, Show<&ScreenUI::bar>},
    {"look shown", 2, Show<&ScreenUI::look>},
    {"time shown", 2, Show<&ScreenUI::time>},
    {"choice shown", 2, Show<&ScreenUI::choice>},
    {"ring shown", 2, Show<&ScreenUI::ring>},
    {"tree shown", 2, ShowList<&ScreenUI::tree, FillTree>},
    {"rewards shown", 2, ShowList<&ScreenUI::rewards, FillRewards>},
    {"tiles shown", 2, ShowList<&ScreenUI::tiles, FillTiles>},
    {"slow shown", 2, ShowList<&ScreenUI::slow, FillSlow>},
    {"chat shown", 2, ShowList<&ScreenUI::chat, FillChat>},
    {"rows shown", 2, ShowList<&ScreenUI::rows, FillRows>},
};

// Holds at most one entry for each telling. The order matters where two act on the same control,
// as "bar runs to" and "bar's value" do: the later one has to win again.
std::vector<std::pair<const Telling*, int>> told;  // in the order of the last telling
void Remember(const Telling& telling, int value) {
  // The old entry goes and the new one is put at the end, instead of changing the value in its old
  // place. After "tab 1", "page 2", "tab 0" the list is page 2, tab 0.
  std::erase_if(told, [&](const auto& one) { return one.first == &telling; });
  told.emplace_back(&telling, value);
}
// What the player does is told as well.
template <class Value>
Func<void, Value> Hear(std::string_view what) {
  // The result is used unchecked, so the name has to be in the table. The reference stays valid
  // because the table is static.
  const Telling& telling = *std::ranges::find(kTellings, what, &Telling::what);
  // The cast loses nothing for the bar, whose slider is set to whole numbers, and makes 0 or 1 of
  // a bool.
  return [&telling](Value value) { Remember(telling, int(value)); };
}

void ScreenUI::OnInit() {
  UILogicBase::OnInit();
  // A control may change by a touch or by itself as well as by a telling. Without these reports
  // told would hold an old value, and the fresh screen would differ for no reason.
  bar->OnValueChanged += Hear<float>("bar's value");
  choice->AddChangeCallBack(Hear<int>("choice"));
  ring->SelectItem += Hear<int>("ring's middle");
  for (int i = 0; i < 3; ++i)
    tabs[i]->AddChangeCallBack({tabs[i], [i, hear = Hear<int>("tab")](bool on) { on ? hear(i) : void(); }});
  pages->OnPageChange += Hear<int>("page");
  drawer->Direction(PanelExpandDirection::Left);
  wide->Direction(PanelExpandWidth::AddWidth);
  // The telling "dot's count" sets the number of this category and not of a control, to -1, 39, 79
  // or 119. Both dots listen to the same one.
  dot->Listen("fuzzed");
  spark->PrefabName("Spark0.prefab");
  fades->AlphaShowWay(PanelExpandAlpha::AddAlpha);
  turns->Direction(PanelExpandRotation::LeftRotation);
  digits->AdvancedText = digits->GetComponent<VkGUI::AdvancedText>();
  both->AddChangeCallBack(Hear<bool>("both"));
  simple->Listen("fuzzed");

  auto show = [](GameObject* node, int index) {
    // The cast is unchecked: the lists that use this make their entries as Item. The index has to
    // lie within data, which their sizes, taken from data, see to.
    static_cast<Item&>(*VlkGuiExtensions::ToGameUIComponent(node)).Show(data[size_t(index)]);
  };
  tiles->onUpdateItem = slow->onUpdateItem = few->onAddItem = mails->onUpdateItem = show;
  // This callback gets the number of entries including the new one, so the first call has 1 and
  // shows data[0].
  mails->onAddItem = [this](int count) { mails->AddChild<Item>()->Show(data[size_t(count - 1)]); };
  chat->AddListener<int, Item>({chat, [](const Ptr<int>& one, const Ptr<Item>& item, int) {
                                  item->Show(*one);
                                  // Heights differ with the thing, from 20 to 60: 7 gives 20 + 2 *
                                  // 10 = 40. The height returned has to be the one set here, as
                                  // the list places its entries by it.
                                  item->Widget()->SizeDelta({150, float(20 + *one % 5 * 10)});
                                  return item->Widget()->SizeDelta().y;
                                }});
  GameListLoop::CallBack showRow([](GameUIComponent* row, int index, int) {
    // While a row leaves with its tween, data is one shorter than the list. With five things and
    // six rows, index 5 would read past the end.
    if (size_t(index) < data.size()) static_cast<Item*>(row)->Show(data[size_t(index)]);  // one may be on its way out
  });
  // Two equal entries, one for each template. The same goes for the tree below.
  rows->SetUICallBack({2, GameListLoop::Control<Item>}, {2, showRow});
  GameUITree::CallBack showNode([](GameUITreeComponent* row, int, int) {
    // The text comes from the node and not from the index, so it is right whichever branches are
    // open.
    row->GetComponent<host::Text>()->text(Format("node {0}", std::any_cast<int>(row->Node->UserData)));
  });
  tree->SetNodeUICallBack({2, GameListLoop::Control<GameUITreeComponent>}, {2, showNode});
}
void ScreenUI::OnShow(const std::any& param) {
  UILogicBase::OnShow(param);
  spark->Visible(true);  // it hides with its screen
  // A copy, because telling a control can make it report through Hear. Remember then erases from
  // told and adds to it, which would break a loop over told itself.
  const auto before = told;
  for (auto [telling, value] : before) telling->tell(*this, value);
  told = before;  // without what it has heard from itself
  // The lists come after the tellings, so openBranch has its value by now, and lists that are
  // hidden get their entries as well.
  for (auto fill : kFill) fill(*this);
}

// ---- What happens to it.

enum class Step {
  Tell,
  Fill,
  Change,
  Scroll,
  Load,
  Wait,
  Sleep,
  Tap,
  Drag,
  Open,
  Close,
  Other,
  Clean,
  Canvases,
  Window,
  Offsets,
  Language,
  Restart
};
// Any picks one of these evenly, so repeating a step makes it more frequent: Tell has 4 of 28
// places, about six of the 40 steps. Changing the table or the length gives each seed another
// history.
constexpr Step kSteps[] = {Step::Tell,   Step::Tell,   Step::Tell,   Step::Tell,    Step::Fill,     Step::Change,   Step::Change,
                           Step::Scroll, Step::Scroll, Step::Change, Step::Load,    Step::Wait,     Step::Wait,     Step::Sleep,
                           Step::Tap,    Step::Drag,   Step::Drag,   Step::Open,    Step::Open,     Step::Open,     Step::Close,
                           Step::Other,  Step::Clean,  Step::Window, Step::Offsets, Step::Language, Step::Canvases, Step::Restart};
constexpr int kLength = 40;
constexpr const char *kName = "Fuzzed.prefab", *kOther = "Other.prefab";
// Outside the class, since the functions set in History's constructor read them and capture
// nothing. The same goes for language.
int32_t left, top;  // how far the game keeps its screens from the edges
// Also the name of a font file without its ending, so it has to be "Main" or "Other".
string language;
// Cards left out when first frames are compared, since they tween, run or fill over several
// frames. They are matched by the beginning of the path, so a new card whose name starts with one
// of these would be left out too.
constexpr const char* kMoving[] = {"Title", "Go",    "Bar",   "Rewards", "Slow", "Tabs", "Shelf", "Numbers", "Ring",
                                   "Few",   "Mails", "Pages", "News",    "Wide", "Name", "Look",  "More"};

// One history for one seed. Play warms everything up, counts, takes random steps, brings the
// screen to rest and compares it with a fresh one, then with one after a restart. Most steps
// change told, data or the settings above before they touch the screen, so these hold the state
// that a fresh screen has to reach.
class History : public ScreenHistory {
 public:
  explicit History(int seed)
      : ScreenHistory(
            {{"ui/Fuzzed.prefab", seed % 2 ? Growing(kScreen) : kScreen},
             {"ui/Still.prefab", kStill},
             {"ui/Part.prefab", ::VlkGame::Node("Part", 0, 0, 50, 50, kPicture)},
             {"ui/Other.prefab", R"({"components": {"RectTransform": {}, "Canvas": {"renderMode": 1, "sortingOrder": 50}}})"},
             {"fx/Spark0.prefab", Spark(0)},
             {"fx/Spark1.prefab", Spark(3)},
             {"ui/Symbols.prefab", R"({"components": {"ImageFont": {"data": [{"sprite": "icon1.png", "value": "[coin]"}]}}})"}}) {
    // The seed decides the whole history, so it can be played again. Its parity also decides
    // whether the screen grows as it opens.
    random_.seed(unsigned(seed));
    grows_ = seed % 2;
    SlgGame::Facade::UI::GetOffsetLeft = [] { return left; };
    SlgGame::Facade::UI::GetOffsetTop = [] { return top; };
    Externals::GetScreenCutoutHeight = [] { return 40.0f; };
    Externals::GetFontByUsage = [](VkGUI::FontUsage) { return language + ".ttf"; };
    // The "{0}" is left for the parameter: key1 with the value 1 can become "Main key1 1". The
    // language is part of the text, so a text that was not translated again stands out.
    VkGUI::TextLocalize::GetLang = [](std::string_view key) { return language + " " + string(key) + " {0}"; };
    // These live outside the object, so a history starts by setting them back; otherwise it would
    // depend on the one played before.
    left = top = 0;
    language = "Main";
    Externals::GetCurrentLanguage = [] { return host::SystemLanguage(language == "Main"); };
  }

  // What is wrong at its end.
  string Play() {
    for (const Telling& telling : kTellings) Remember(telling, 1);  // makes what is made once and kept
    UI::ShowUI(kName);
    Settle();
    CloseAll();
    ::told.clear();
    data.clear();
    openBranch = 0;

    // Counted after the first showing and closing, so that what is kept on purpose from then on is
    // in the numbers already and doesn't count as left.
    auto before = Count();
    for (int step = 0; step < kLength; ++step) Take(Any(kSteps));
    // A finger still down would go on holding its list or button, which the fresh screen knows
    // nothing of. The pointer leaves the screen for the same reason.
    for (int finger : {0, 1})
      if (fingers_[finger]) Touch(host::TouchPhase::Ended, *fingers_[finger], finger);
    host::Input::SendMouseMove({-1, -1});
    // The other screen and the switched-off canvases are no part of what is compared, but could
    // cover or hide it.
    UI::HideUI(kOther);
    UI::OpenAllFrameCanvas();
    Settle();
    // If the history left the screen open, that very one is examined, with all it has been
    // through. If not, it is opened again, which also tries the way back from being hidden.
    if (!UI::IsVisible(kName)) {
      UI::ShowUI(kName);
      Settle();
    }
    // Taken once from the old screen and used for all three pictures. Scrolling isn't in told, so
    // a fresh screen would otherwise stand at its start.
    const auto places = Places();
    const auto shown = Picture(places);
    CloseAll();
    UI::ShowUI(kName);
    Settle();
    const auto fresh = Picture(places);
    CloseAll();
    // The same state once more on renewed modules and resources. The picture before the restart is
    // the measure, so what is reported here comes from the restart.
    Restart();
    UI::ShowUI(kName);
    Settle();
    const string old = Compared(Picture(places), fresh);
    CloseAll();

    // A growing screen has another size in its first frames, so this is left to even seeds. It
    // runs before Count below, so what it leaves behind is found too.
    const string first = grows_ ? "" : FirstFrames();
    const string wrong = Left(before, Count()) + Compared(shown, fresh) + first + (old.empty() ? "" : "  after a restart:\n" + old),
                 logged = log.Take();
    // A history that logs something is reported even if its pictures and counts agree; an empty
    // string means that nothing was found.
    return logged.empty() ? wrong : wrong + "  logged " + logged + "\n";
  }

 private:
  bool grows_;  // as it opens
  static ScreenUI* Screen() {
    // The result is null when there is no frame, so steps that may come at such a time ask first.
    // Those in Picture and Places don't, and need the screen to be there.
    Frame* frame = UI::GetFrame(kName);
    return frame ? static_cast<ScreenUI*>(frame->LogicHandler()) : nullptr;
  }
  void CloseAll() {
    frames.RemoveModalNoDestroy(kName);  // it may have opened the other
    UI::HideAllFrames(true);
    Settle();
  }

  // Once its pictures are there, a screen opens as it will stay, whatever it showed before: nothing hops, flashes or comes later.
  string FirstFrames() {
    // These files are held until the end, so an opening doesn't wait for loading and a difference
    // comes from the screen itself. Each is released below, or Count would find its users.
    std::vector<string> held{kName, "Still.prefab", "Part.prefab", "Main.ttf", "Other.ttf", "Symbols.prefab"};
    for (int i = 0; i < 3; ++i) {
      held.push_back(Format("icon{0}.png", i));
      held.push_back(Format("photo{0}.png", i));
    }
    for (const string& name : held) resources_->GetAssetSync<host::Object>(name);
    string wrong;
    // Each screen opens twice with the other in between, so the second opening meets what the
    // first one left.
    for (const char* name : {kName, "Still.prefab", kName, "Still.prefab"}) {
      // Drawn one by one while neither screen is visible, so the opening has to take in what
      // changed in the meantime.
      for (Step step : {Step::Fill, Step::Window, Step::Offsets, Step::Language})
        if (Below(2)) Take(step);
      for (int i = 0; i < 10; ++i) {
        const Telling& telling = Any(kTellings);
        // Only remembered and not told: OnShow has to bring it all within the first frame.
        Remember(telling, Below(telling.values));
      }
      said = Below(20);
      auto shown = [name] { return UI::GetFrame(name) && UI::GetFrame(name)->Visible(); };
      // Each event is followed by one picture right after its frame and one after Settle. They
      // build on each other: the later ones need the screen that the first has opened.
      const std::pair<const char*, std::function<void()>> events[] = {{"opens",
                                                                       [&] {
                                                                         UI::ShowUI(name);
                                                                         // Waits within the same step until the frame is
                                                                         // visible, so the first picture has something to
                                                                         // show.
                                                                         resources_.Run(shown);
                                                                       }},
                                                                      {"changes", [&] { TellMore(name); }},
                                                                      {"turns", nullptr},
                                                                      {"is translated", [&] {
                                                                         Take(Step::Language);
                                                                         Take(Step::Offsets);
                                                                       }}};
      for (const auto& [what, event] : events) {
        // For this entry WithinFrame gets an empty step and just runs the frame that follows the
        // turn.
        if (!event) TurnWindow();  // the system does that, between two frames
        WithinFrame(event);
        const Lines first = Still(name);
        Settle();
        // In the report "shown" stands for the first frame and "fresh" for what it has settled to.
        if (const string hops = Compared(first, Still(name)); !hops.empty()) wrong += Format("  as {0} {1}:\n", name, what) + hops;
      }
      UI::HideUI(name);
      Settle();
    }
    CloseAll();
    for (const string& name : held) resources_->ReleaseAsset(name);
    return wrong;
  }
  void TellMore(const string& screen) {
    // The panels just get their next words; the large screen takes three random tellings, which
    // are remembered as in a history.
    if (screen != kName) return static_cast<StillUI*>(UI::GetFrame(screen)->LogicHandler())->Say();
    for (int i = 0; i < 3; ++i) Take(Step::Tell);
  }
  // But for what comes step by step, moves or fades.
  static Lines Still(const string& screen) {
    // Uses Shown and not Picture, as the touch points would also hit the cards that are left out
    // here.
    Lines lines = Shown(*UI::GetFrame(screen)->Canvas());
    if (screen != kName) return lines;
    std::erase_if(lines, [](const string& line) {
      return std::ranges::any_of(kMoving, [&](const char* card) { return line.starts_with(Format("/{0}", card)); });
    });
    return lines;
  }

  void Take(Step step) {
    // Most cases tell what they are about to do before they do it, so the story ends with the step
    // that went amiss.
    switch (step) {
      case Step::Tell: {
        const Telling& telling = Any(kTellings);
        const int value = Below(telling.values);
        Tell("{0}: {1}", telling.what, value);
        // Remembered even if there is no screen, as the next opening has to show it. It comes
        // before the telling, so what the control reports in return lands behind it and wins.
        Remember(telling, value);
        return Screen() ? telling.tell(*Screen(), value) : void();
      }
      case Step::Fill:
        // From 0 to 29 things, so empty lists are part of it. The values stay below 100, and equal
        // ones may occur.
        data.resize(size_t(Below(30)));
        for (int& one : data) one = Below(100);
        Tell("{0} new things", data.size());
        for (auto fill : kFill) Screen() ? fill(*Screen()) : void();
        return;
      case Step::Change: return ChangeData();
      case Step::Scroll: {
        const int list = Below(std::size(kScroll)), to = Below(40);
        Tell("scroll {0} to {1}", list, to);
        return Screen() ? kScroll[list](*Screen(), to) : void();
      }
      case Step::Load: Tell("load"); return Load();
      case Step::Wait: {
        const int frames = Below(20);
        Tell("wait {0} frames", frames);
        // Counted at 32 frames a second, so at most 19 / 32 = 0.59 s. With tweens of 0.3 s the
        // next step may fall into the middle of one or after it.
        return Run(float(frames) / 32);
      }
      case Step::Sleep: {
        const float seconds = Below(2) ? 17 : 33;  // a closed screen goes to sleep, or for good
        Tell("wait {0} s", seconds);
        return Run(seconds, 0.5f);
      }
      case Step::Tap: {
        const Vec2 at = AnyPoint();
        // Drag uses 0 and 1, so a tap can fall between the press and the release of another
        // finger.
        const int finger = 2;  // beside those that drag
        Tell("tap {0}, {1}", at.x, at.y);
        Touch(host::TouchPhase::Began, at, finger);
        return Touch(host::TouchPhase::Ended, at, finger);
      }
      case Step::Drag: return Drag();
      case Step::Open:
        // Nothing is told here, since nothing happens: the screen is open already.
        if (UI::IsVisible(kName)) return;
        if (UI::IsVisible(kOther) && Below(2)) {
          Tell("open in place of the other");
          // The list names the screens that give way to this one, so opening and closing fall into
          // one call.
          UI::ShowUI(kName, {}, {kOther});
          return;
        }
        Tell("open");
        UI::ShowUI(kName);
        return;
      case Step::Close: Tell("close"); return UI::HideUI(kName);
      case Step::Other:
        if (UI::IsVisible(kOther)) {
          Tell("close the other");
          return UI::HideUI(kOther);
        }
        if (Screen() && Below(2)) {
          Tell("open another in its place");
          return Screen()->ShowFrameByPanel(kOther);
        }
        Tell("open another");
        UI::ShowUI(kOther);
        return;
      case Step::Clean: Tell("destroy what is closed"); return UI::DestroyAllHiddenFrames();
      case Step::Canvases:
        if (Below(2)) {
          Tell("all canvases off");
          return UI::CloseAllFrameCanvas({});
        }
        Tell("all canvases on");
        return UI::OpenAllFrameCanvas();
      case Step::Window: return TurnWindow();
      case Step::Restart: Tell("restart"); return Restart();
      case Step::Offsets:
        // The variables change before the events are sent, since listeners may ask for them
        // through GetOffsetLeft and GetOffsetTop. The values are 0, 30 or 60 and 0, 20 or 40.
        left = Below(3) * 30;
        top = Below(3) * 20;
        Tell("offsets {0}, {1}", left, top);
        SlgGame::Facade::UI::OnOffsetChange(left, 0);
        return SlgGame::Facade::UI::OnOffsetChangeY(0, top);
      case Step::Language:
        // It may be the same as before; then the news of a change has to change nothing. The name
        // is set first, as fonts and texts are asked for by it.
        language = Below(2) ? "Main" : "Other";
        Tell("language {0}", language);
        Externals::OnLanguageChanged();
        return frames.OnLanguageChanged();
    }
  }
  void ChangeData() {
    // Without things there is nothing to remove or replace, so one is added. The cast relies on
    // Change having exactly these three values, counted from 0.
    const auto change = data.empty() ? Change::More : Change(Below(3));
    // A new thing may also go behind the last one: with three things the place is 0 to 3 for More
    // and 0 to 2 otherwise.
    const int at = Below(int(data.size()) + (change == Change::More));
    // For Less the value is read before it is erased, because the tree needs it to find the
    // branch.
    const int one = change == Change::Less ? data[size_t(at)] : Below(100);
    if (change == Change::Less) {
      data.erase(data.begin() + at);
      Tell("nothing at {0}", at);
    } else if (change == Change::More) {
      data.insert(data.begin() + at, one);
      Tell("{0} more at {1}", one, at);
    } else {
      data[size_t(at)] = one;
      Tell("{0} instead at {1}", one, at);
    }
    // Data is changed first and the lists follow. Without a screen the change is kept in data
    // until the next opening.
    if (Screen()) ChangeLists(*Screen(), at, one, change);
  }
  void Drag() {
    // Each finger goes through press, move and release on its own, spread over several steps, so
    // other steps happen while it is down and both can be down together.
    const int finger = Below(2);
    auto& at = fingers_[finger];
    // No place means that the finger is up, so this step presses. Once down it moves two times out
    // of three, by up to 40 across and 80 along, and lets go otherwise.
    if (!at) {
      at = AnyPoint();
      Tell("press {0}, {1}", at->x, at->y);
      Touch(host::TouchPhase::Began, *at, finger);
    } else if (Below(3)) {
      *at += Vec2(Below(80) - 40, Below(160) - 80);
      Tell("move to {0}, {1}", at->x, at->y);
      Touch(host::TouchPhase::Moved, *at, finger);
    } else {
      Tell("let go at {0}, {1}", at->x, at->y);
      Touch(host::TouchPhase::Ended, *at, finger);
      // Forgetting the place marks the finger as up again, and Play then has nothing to lift at
      // the end.
      at.reset();
    }
  }
  // Inactive ones are included, so hidden lists are counted too, and each screen made from the
  // template gives the same number in the same order. Places and Picture rely on that.
  static std::vector<host::ScrollRect*> ScrollRects() { return Screen()->Root()->GetComponentsInChildren<host::ScrollRect>(true); }
  // Where the lists are scrolled to, but for a hair's breadth: no entry should just touch the edge of its view.
  static std::vector<Vec2> Places() {
    std::vector<Vec2> places;
    // A list at -35.8 goes to -36 + 0.3 = -35.7. The old screen is moved there as well, so both
    // stand at exactly the same place.
    for (auto* scroll : ScrollRects()) places.push_back(glm::floor(scroll->Content()->AnchoredPosition()) + 0.3f);
    return places;
  }
  // What there is to see from there, and to touch, once all has come to rest.
  Lines Picture(const std::vector<Vec2>& places) {
    // Places belong to lists by their index alone, so they must come from a screen of the same
    // template.
    for (size_t i = 0; i < places.size(); ++i) ScrollRects()[i]->Content()->AnchoredPosition(places[i]);
    Screen()->chat->JumpTo(3);  // its content moves along
    Screen()->rows->RepositionNow();
    Screen()->tree->RefreshAll();  // a hair's breadth alone doesn't move them
    // Where the line stands depends on how long it has been running, which differs between the old
    // screen and the fresh one.
    Screen()->news->Stop();
    // A tap may have opened the list of choices or selected something. Neither is in told, so both
    // are undone before the picture is taken.
    Screen()->choice->GetComponent<host::Dropdown>()->Hide();
    host::EventSystem::Current()->SetSelected(nullptr);
    Settle();
    Lines picture = ScreenHistory::Picture(*Screen()->Canvas());
    // Effects are drawn by renderers and not by the canvas, so the tree of the canvas doesn't hold
    // them and they get lines of their own.
    for (auto* drawn : Screen()->Root()->GetComponentsInChildren<host::Renderer>()) {
      const host::Transform& at = *drawn->transform();
      // The order is given relative to the canvas and the size relative to the node "Spark", so
      // the line doesn't change with the place of the screen among others or with the scale of the
      // window.
      picture.insert(Format("{0} {1} in layer {2}, at {3:F0}, {4:F1} large", at.Name(),
                            drawn->SortingOrder() - Screen()->Canvas()->SortingOrder(), drawn->gameObject()->Layer(),
                            at.LocalPosition().x, at.LossyScale().x / Screen()->spark->gameObject->transform()->LossyScale().x));
    }
    return picture;
  }

  // Where each dragging finger is; empty while it is up.
  std::optional<Vec2> fingers_[2];
};

}  // namespace

int main(int count, char** words) { return PlayHistories<History>(count, words); }
