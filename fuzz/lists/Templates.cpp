// The controls' templates.
#include "fuzz/lists/ListUI.h"

namespace Lists {
namespace {

// clang-format off
const std::vector<string> kItem{Node("Icon", 2, 2, 16, 16, R"(, "LazyLoadImage": {})"),
                                Node("Text", 2, 2, 16, 10, R"(, "Text": {"font": "Main.ttf", "fontSize": 8})")};
// Icon and Text are direct children because Item makes its icon by that name and ListWatch::Rows
// takes the parent of a "Text" as the row to measure. What comes in `more` is appended to a list
// of components, so it starts with a comma or is empty.
string Template(const string& name, int width, int height, const string& more = "") {
  return Node(name, 0, 0, width, height, R"(, "Button": {}, "EmptyGraphic": {})" + more, kItem);
}
// Down names this bar by its path, Safe/Side, so it has to stay a direct child of Safe under this
// name. BottomToTop puts the value 1 at the upper end, as in the vertical normalized position that
// ListWatch::Barred compares it with.
const string kSide = Node("Side", 700, 0, 10, 200, R"(, "LayoutElement": {"ignoreLayout": true}, "EmptyGraphic": {}, "Scrollbar": {"direction": "BottomToTop"})");
// The view grows with the window, and its content with the view.
string Screen(const std::vector<string>& children) {
  // The root has no name of its own, so the paths in these templates begin with Safe. ListWatch
  // also looks up Safe/View from the root for lists that don't run in a scroll area.
  return Thing("", kCanvas, {Thing("Safe", R"("RectTransform": {"anchorMin": [0, 0], "anchorMax": [1, 1], "size": [0, 0]})", children)});
}
// `right` and `top` are fractions of the parent, put into the text as they are: "0.4" and "0.45"
// take the left 40% and the lower 45%. The pattern doubles its braces for Format, while
// `components` comes in as an argument and keeps single ones. It follows a comma, so it must hold
// at least one component and not start with a comma. In LettersInBook the sheets are 3 times as
// wide as the book, so a view of 0.333333 of them is one page wide.
string Area(const string& name, const char* right, const char* top, const string& components, const std::vector<string>& children) {
  return Thing(name, Format(R"("RectTransform": {{"anchorMin": [0, 0], "anchorMax": [{0}, {1}], "size": [0, 0]}},
                               "RectMask2D": {{}}, "EmptyGraphic": {{}}, {2})", right, top, components), children);
}
// The bar comes with each of these screens, also with those that scroll sideways and don't refer
// to it. Lists without a Content of the usual kind, such as Ring and Strip, call this directly.
string View(const string& components, const std::vector<string>& children) {
  return Screen({Area("View", "0.4", "0.45", components, children), kSide});
}
// These serve both as text for an anchor or pivot and as marks: Pile and Across compare the
// pointer, not the characters. Pass the constant itself, as another literal with the same
// characters need not have the same address. The corner must also suit the layout: TilesUp pairs
// kFromBelow with a LowerLeft start corner.
const char *const kFromTop = "[0, 1]", *const kFromBelow = "[0, 0]";
// The content spans the width of the view and has no height yet; a fitter in `layout` or the
// list's code must give it one. From the top, the anchors are [0, 1] to [1, 1] with the pivot at
// [0, 1], so it grows downward; from below they are [0, 0] to [1, 0] with the pivot at [0, 0], so
// it grows upward. `layout` is added after Format has run, so its braces stay single.
string Pile(const string& layout, const std::vector<string>& items, const char* from = kFromTop) {
  return Thing("Content", Format(R"("RectTransform": {{"anchorMin": {0}, "anchorMax": [1, {1}], "pivot": {0}, "size": [0, 0]}})",
                                 from, int(from == kFromTop)) + layout, items);
}
// Here `more` lands inside the braces of the scroll component, as further fields of it: Picker
// adds upOffset and targetHeight that way. It needs a comma in front. In Across the same parameter
// lands behind the closing brace.
string Down(const char* kind, const string& layout, const std::vector<string>& items, const string& more = "", const char* from = kFromTop) {
  return View(Format(R"("{0}": {{"content": "Safe/View/Content", "horizontal": false, "verticalScrollbar": "Safe/Side"{1}}})", kind, more),
              {Pile(layout, items, from)});
}
// `more` adds whole components beside the scroll component, such as the ScrollPage of Pages.
// `beside` is a node in the view but outside the content, so it doesn't scroll along; Pages puts
// its dots there, which gives them the path Safe/View/Dots/Dot.
string Across(const char* kind, const string& layout, const std::vector<string>& items, const string& more = "", const string& beside = "",
              const char* from = kFromTop) {
  // The content is as high as the view and grows sideways from one edge. By default it has anchors
  // [0, 0] to [0, 1] and grows to the right; with "[1, 1]" they are [1, 0] to [1, 1] and it grows
  // to the left. `from` must be an upper corner, or the content would have no height from its
  // anchors. Without `beside`, an empty node of no size takes its place.
  return View(Format(R"("{0}": {{"content": "Safe/View/Content", "vertical": false}}{1})", kind, more),
              {Thing("Content", Format(R"("RectTransform": {{"anchorMin": [{0}, 0], "anchorMax": {1}, "pivot": {1}, "size": [0, 0]}})",
                                       int(from != kFromTop), from) + layout, items),
               beside.empty() ? Node("None", 0, 0, 0, 0) : beside});
}
// With a bar that takes room while there is something to scroll.
string WithBar(const string& layout, const std::vector<string>& items) {
  // The content lies one level deeper than in Down, under Port, because the scroll area resizes
  // its viewport when the bar comes or goes. For that both Port and Bar must be children of the
  // area. The bar is 10 wide at the right edge, so rows that stretch with the content get narrower
  // while it shows.
  return Screen({Area("View", "0.4", "0.45", R"("ScrollRect": {"content": "Safe/View/Port/Content", "viewport": "Safe/View/Port", "horizontal": false,
                     "verticalScrollbar": "Safe/View/Bar", "verticalScrollbarVisibility": "AutoHideAndExpandViewport"})", {
      Area("Port", "1", "1", R"("CanvasGroup": {})", {Pile(layout, items)}),
      Thing("Bar", R"("RectTransform": {"anchorMin": [1, 0], "anchorMax": [1, 1], "pivot": [1, 1], "size": [10, 0]}, "EmptyGraphic": {}, "Scrollbar": {"direction": "BottomToTop"})")})});
}
// Most of these are appended to other components and so start with a comma. The layout groups
// leave the length of rows alone, so a row keeps its own or gets it from its own fitter, as
// letters do. kStrip is different: it has no comma in front and ends inside the still open
// positionCurve. Whoever uses it closes two braces, first the curve's and then the component's,
// and may add fields to the curve before that, as StripRound does with "wrap". kAsks uses kFits,
// so it must come after it.
const string kColumn = R"(, "VerticalLayoutGroup": {"childControlHeight": false, "childForceExpandHeight": false})",
             kLine = R"(, "HorizontalLayoutGroup": {"childControlWidth": false, "childForceExpandWidth": false})",
             kFits = R"(, "ContentSizeFitter": {"verticalFit": "PreferredSize"})",
             kFitsAcross = R"(, "ContentSizeFitter": {"horizontalFit": "PreferredSize"})",
             kAsks = R"(, "EmptyGraphic": {}, "LayoutElement": {})" + kFits,
             kShrinks = R"(, "LayoutItemRemoveTweenConfig": {})",
             kStrip = R"("cellWidth": 60, "yFixedPositionValue": 0, "scaleCurve": {"keys": [[0, 1, 0, 0], [1, 1, 0, 0]]},
                         "positionCurve": {"keys": [[0, 0, 1, 1], [1, 1, 1, 1]])",
             kDots = Node("Dots", 0, 0, 100, 20, R"(, "ToggleGroup": {})", {Node("Dot", 0, 0, 9, 9, R"(, "Toggle": {})")});
// A row with all that makes it longer or shorter by itself, and an area of its own that scrolls sideways.
string Letter(const string& name, const string& list = "Safe/View") {
  // References inside a letter are full paths from the screen's root, so a letter must know which
  // list it lies in. In the book that gives Safe/Book/Sheets/View/Content/Template.
  const string path = list + "/Content/" + name;
  // `more` goes through Format with the path as {0}, so its own braces must be doubled, unlike
  // those in `children`. It follows a comma and therefore starts without one.
  auto part = [&](const char* part, int height, const string& more, const std::vector<string>& children = {}) {
    // The letter's layout group sets the heights of its children, so the preferred height counts,
    // not the height of the node. Item::Unfold later overwrites that of More with 40 plus
    // something; the 40 there and the one below belong together.
    return Node(part, 0, 0, 100, height, Format(R"(, "LayoutElement": {{"preferredHeight": {0}}}, )", height) + Format(more, path), children);
  };
  // Item takes a row for a letter if it has Words, and then uses the other parts without asking
  // whether they exist, so none of them may be left out. The fitter makes the letter as long as
  // its parts: 20 + 10 + 5 + 10 + 40 = 85 for those with a fixed height, plus what the texts and
  // the icon ask for. Way is 900 wide, far more than the letter's 330, so that Strip has something
  // to scroll.
  return Node(name, 0, 0, 330, 100, R"(, "EmptyGraphic": {}, "Button": {}, "ContentSizeFitter": {"verticalFit": "PreferredSize"},
      "VerticalLayoutGroup": {"childControlWidth": true, "childControlHeight": true, "childForceExpandHeight": false})", {
      Node("Text", 0, 0, 100, 10, R"(, "Text": {"font": "Main.ttf", "fontSize": 8})"),
      Node("Words", 0, 0, 100, 10, R"(, "LazyLoadText": {"fontSize": 8})"),
      Node("Note", 0, 0, 100, 10, R"(, "AdvancedText": {"font": "Main.ttf", "fontSize": 8}, "LazyImageLoader": {"imageFontName": "Symbols.prefab"})"),
      Node("Icon", 0, 0, 16, 16, R"(, "LazyLoadImage": {})"),
      part("Strip", 20, R"("EmptyGraphic": {{}}, "RectMask2D": {{}}, "ScrollRect": {{"content": "{0}/Strip/Way", "vertical": false}},
                           "ScrollRectDragAdapter": {{"parentScrollRect": ")" + list + R"("}})", {Node("Way", 0, 0, 900, 20)}),
      part("Board", 10, R"("RectMask2D": {{}})", {Node("News", 0, 0, 200, 10, R"(, "LazyLoadText": {"fontSize": 8, "horizontalOverflow": "Overflow"})")}),
      part("Bar", 5, R"("Image": {{}}, "Slider": {{"fillRect": "{0}/Bar/Fill"}})", {Node("Fill", 0, 0, 10, 5, R"(, "Image": {"color": "#ff0000"})")}),
      Node("Time", 0, 0, 100, 10, R"(, "Text": {"font": "Main.ttf", "fontSize": 8})"),
      part("Field", 10, R"("EmptyGraphic": {{}}, "InputField": {{"textComponent": "{0}/Field/Typed"}})",
           {Node("Typed", 0, 0, 100, 10, R"(, "Text": {"font": "Main.ttf", "fontSize": 8})")}),
      part("More", 40, R"("EmptyGraphic": {{}})")});
}
// `list` decides which control Shelf makes: "Tiles" a GameTileLoop, "Rows" a GameListLoop. The
// callers name the good to match, Template for the first and Template0 for the second, whose rows
// are added with kind 0.
string WithGoods(const string& name, const char* list, const string& layout, const char* good, bool across = false) {
  // Needed only where the goods go across while the list around them goes down. The path is fixed,
  // so such rows fit only into a list at Safe/View.
  const string adapter = R"(, "ScrollRectDragAdapter": {"parentScrollRect": "Safe/View"})";
  // Goods show 150 by 80. A shelf holds name % 7 of them, so some shelves scroll and some don't:
  // across, 3 goods take 135 and fit while 4 take 180; downward, 2 take 60 and fit while 3 take
  // 90. Their text is called Good, not Text, or ListWatch::Rows would count goods as rows. It is a
  // direct child of the good, as Shelf::Wrong measures the text's parent.
  return Node(name, 0, 0, 330, 90, R"(, "EmptyGraphic": {}, "Button": {})", {
      kItem[0], kItem[1],
      Node("Goods", 150, 5, 150, 80, Format(R"(, "EmptyGraphic": {{}}, "RectMask2D": {{}}, "ScrollRect": {{"content": "Safe/View/Content/{0}/Goods/{1}", "{2}": false}})",
                                            name, list, across ? "vertical" : "horizontal") + (across ? adapter : ""),
           {Node(list, 0, 0, across ? 0 : 150, across ? 80 : 0, layout, {
               Node(good, 0, 0, across ? 45 : 150, across ? 80 : 30, "", {Node("Good", 0, 0, 40, 10, R"(, "Text": {"font": "Main.ttf", "fontSize": 8})")})})})});
}
// These are built at start from kItem, in the order of definition within this file, so they must
// stay below it, and kScreens below them.
const string kRow = Template("Template", 300, 40), kCard = Thing("Template", R"("RectTransform": {"size": [60, 40]}, "EmptyGraphic": {}, "Button": {})", kItem);
// The alpha goes from 0 to 1 on showing and from 1 to 0 on hiding. It is that of the CanvasGroup,
// so icon and text fade together with the row.
const string kFades = R"(, "CanvasGroup": {})" + Tween("TweenAlpha", "OnShow", "0", "1") + Tween("TweenAlpha", "OnHide", "1", "0", false),
             kFadingRow = Template("Template", 300, 40, kFades);

}  // namespace

// The names matter: ListWatch checks texts and fields where its name starts with "Letters", goods
// where it starts with "Shelves", and allows a gap of 23 between rows where it contains "Apart".
// In RowsApart, a Template0 before a Template1 has 10 of padding below, 8 of space and 5 of
// padding above the next, which make those 23; wider spacing needs a larger number in Gap().
// TilesLeft needs its UpperRight start corner and its "[1, 1]" together, as both say that rows
// begin at the right.
const ScreenHistory::Files kScreens{
    {"ui/Twins.prefab", Screen({Area("View", "0.4", "0.45", R"("ScrollRect": {"content": "Safe/View/Content", "horizontal": false, "movementType": "Clamped"})", {Pile(kColumn + kFits, {kRow})}),
                                Node("Twin", 400, 10, 200, 200, R"(, "EmptyGraphic": {}, "ScrollRect": {"content": "Safe/Twin/Way", "horizontal": false, "movementType": "Clamped"})", {Node("Way", 0, 0, 200, 900)})})},
    {"ui/FewThatFade.prefab", Down("ScrollRect", kColumn + kFits + kShrinks, {kFadingRow})},
    {"ui/MailsThatFade.prefab", Down("ScrollRect", kColumn + kFits, {kFadingRow})},
    {"ui/StepsThatFade.prefab", Down("ScrollRectCustom", kColumn + kFits, {kFadingRow})},
    {"ui/ChatThatFade.prefab", Down("UIScrollRect", kColumn, {kFadingRow})},
    {"ui/TilesThatFade.prefab", Down("ScrollRect", kColumn + kFits, {kFadingRow})},
    {"ui/RowsThatFade.prefab", Down("ScrollRect", "", {Template("Template0", 330, 40, kFades), Template("Template1", 330, 60, kFades)})},
    {"ui/Tiles.prefab", Down("ScrollRect", R"(, "GridLayoutGroup": {"cellSize": [90, 40]})" + kFits, {Template("Template", 90, 40)})},
    {"ui/TilesUp.prefab", Down("ScrollRect", R"(, "GridLayoutGroup": {"cellSize": [90, 40], "startCorner": "LowerLeft"})" + kFits, {Template("Template", 90, 40)}, "", kFromBelow)},
    {"ui/TilesLeft.prefab", Across("ScrollRect", R"(, "GridLayoutGroup": {"cellSize": [90, 40], "startCorner": "UpperRight", "startAxis": "Vertical", "constraint": "FixedRowCount", "constraintCount": 3})" + kFitsAcross, {Template("Template", 90, 40)}, "", "", "[1, 1]")},
    {"ui/TilesInColumns.prefab", Across("ScrollRect", R"(, "GridLayoutGroup": {"cellSize": [90, 40], "startAxis": "Vertical", "constraint": "FixedRowCount", "constraintCount": 3})" + kFitsAcross, {Template("Template", 90, 40)})},
    {"ui/TilesAcross.prefab", Across("ScrollRect", kLine + kFitsAcross + R"(, "LayoutTweenConfig": {"TweenData": {"loopType": "Always"}})", {Template("Template", 90, 40)})},
    {"ui/TilesApart.prefab", Down("ScrollRect", R"(, "VerticalLayoutGroup": {"childControlHeight": false, "childForceExpandHeight": false, "spacing": 8, "padding": {"top": 30, "bottom": 20}})" + kFits, {kRow})},
    {"ui/TilesApartAcross.prefab", Across("ScrollRect", R"(, "GridLayoutGroup": {"cellSize": [90, 40], "spacing": [8, 4], "padding": {"left": 30, "right": 20, "top": 5}, "startAxis": "Vertical", "constraint": "FixedRowCount", "constraintCount": 3})" + kFitsAcross, {Template("Template", 90, 40)})},
    {"ui/RowsApart.prefab", Down("ScrollRect", "", {Template("Template0", 330, 40, R"(, "GameListLoopLayout": {"Space": {"y": 8}, "Padding": {"top": 10, "bottom": 10}})"), Template("Template1", 330, 60, R"(, "GameListLoopLayout": {"Space": {"y": 3}, "Padding": {"top": 5}})")})},
    {"ui/TilesWithBar.prefab", WithBar(R"(, "GridLayoutGroup": {"cellSize": [90, 40]})" + kFits, {Template("Template", 90, 40)})},
    {"ui/FewWithBar.prefab", WithBar(kColumn + kFits + kShrinks, {kRow})},
    {"ui/RowsWithBar.prefab", WithBar("", {Template("Template0", 330, 40), Template("Template1", 330, 60)})},
    {"ui/Slow.prefab", Down("ScrollRect", kColumn + kFits, {kRow})},
    {"ui/Picker.prefab", Down("ScrollRectCenter", kColumn + kFits, {kRow}, R"(, "upOffset": 120, "targetHeight": 40)")},
    {"ui/Few.prefab", Down("ScrollRect", kColumn + kFits + kShrinks, {kRow})},
    {"ui/Letters.prefab", Down("ScrollRect", kColumn + kFits + kShrinks, {Letter("Template")})},
    {"ui/LettersInRows.prefab", Down("ScrollRect", kShrinks, {Letter("Template0"), Letter("Template1")})},
    {"ui/LettersInChat.prefab", Down("UIScrollRect", kColumn, {Letter("Template")})},
    {"ui/ShelvesInTiles.prefab", Down("ScrollRect", kColumn + kFits, {WithGoods("Template", "Tiles", kColumn + kFits, "Template")})},
    {"ui/ShelvesInRows.prefab", Down("ScrollRect", kShrinks, {WithGoods("Template0", "Rows", "", "Template0"), WithGoods("Template1", "Rows", "", "Template0")})},
    {"ui/ShelvesAcrossTiles.prefab", Down("ScrollRect", kColumn + kFits, {WithGoods("Template", "Tiles", kLine + kFitsAcross, "Template", true)})},
    {"ui/ShelvesAcrossRows.prefab", Down("ScrollRect", kShrinks, {WithGoods("Template0", "Rows", "", "Template0", true), WithGoods("Template1", "Rows", "", "Template0", true)})},
    {"ui/ShelvesInChat.prefab", Down("UIScrollRect", kColumn, {WithGoods("Template", "Rows", "", "Template0")})},
    {"ui/LettersInBook.prefab", Screen({Area("Book", "0.4", "0.45", R"("ScrollPage": {"rect": "Safe/Book", "pageCount": 3}, "ScrollRect": {"content": "Safe/Book/Sheets", "vertical": false})", {
        Thing("Sheets", R"("RectTransform": {"anchorMin": [0, 0], "anchorMax": [3, 1], "pivot": [0, 1], "size": [0, 0]})", {
            Area("View", "0.333333", "1", R"("ScrollRect": {"content": "Safe/Book/Sheets/View/Content", "horizontal": false, "verticalScrollbar": "Safe/Side"},
                                             "ScrollRectDragAdapter": {"parentScrollRect": "Safe/Book"})",
                 {Pile(kColumn + kFits, {Letter("Template", "Safe/Book/Sheets/View")})})})}), kSide})},
    {"ui/Steps.prefab", Down("ScrollRectCustom", kColumn + kFits + R"(, "LayoutTweenConfig": {})", {kRow})},
    {"ui/Mails.prefab", Down("ScrollRect", kColumn + kFits, {kRow})},
    {"ui/Chat.prefab", Down("UIScrollRect", kColumn, {kRow})},
    {"ui/ChatApart.prefab", Down("UIScrollRect", R"(, "VerticalLayoutGroup": {"childControlHeight": false, "childForceExpandHeight": false, "spacing": 8})", {kRow})},
    {"ui/ChatAcross.prefab", Across("UIScrollRect", kLine, {Template("Template", 40, 300)})},
    {"ui/Rows.prefab", Down("ScrollRect", "", {Template("Template0", 330, 40), Template("Template1", 330, 60)})},
    {"ui/RowsInSteps.prefab", Down("ScrollRect", kShrinks, {Template("Template0", 330, 40), Template("Template1", 330, 60)})},
    {"ui/RowsAcross.prefab", Across("ScrollRect", "", {Template("Template0", 40, 330), Template("Template1", 60, 330)})},
    {"ui/Fits.prefab", Down("ScrollRect", "", {Node("Template0", 0, 0, 330, 40, kAsks, kItem), Node("Template1", 0, 0, 330, 60, kAsks, kItem)})},
    {"ui/Cells.prefab", Down("ScrollRect", kShrinks, {Template("Template0", 100, 40), Template("Template1", 60, 30)})},
    {"ui/Tree.prefab", Down("ScrollRect", kShrinks, {Template("Template0", 330, 40), Template("Template1", 330, 30)})},
    {"ui/Pages.prefab", Across("ScrollRect", R"(, "GridLayoutGroup": {"cellSize": [320, 100], "constraint": "FixedRowCount", "constraintCount": 1})" + kFitsAcross,
                               {Template("Template", 320, 100)}, R"(, "ScrollPage": {"pageToggle": "Safe/View/Dots/Dot"})", kDots)},
    {"ui/Loop.prefab", View(R"("GameLoopScrollView": {"content": "Safe/View/Content", "template": "Safe/View/Cell"})", {
        Thing("Content", R"("RectTransform": {"size": [960, 40]}, "TweenPosition": {}, "HorizontalLayoutGroup": {})", {Template("Template", 320, 40)}), Node("Cell", 0, 0, 320, 40)})},
    {"ui/Ring.prefab", View(R"("ScrollEllipse": {"r": 30, "longR": 120})", {kCard})},
    {"ui/Strip.prefab", View(R"("ScrollView3D": {"loop": false, )" + kStrip + "}}", {kCard})},
    {"ui/StripRound.prefab", View(R"("ScrollView3D": {)" + kStrip + R"(, "wrap": "Loop"}})", {kCard})}};
// clang-format on

}  // namespace Lists
