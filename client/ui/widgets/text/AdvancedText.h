#pragma once
// A text with links and pictures:  "Open <a href=shop>the shop</a> for 20 [coin]".
// It draws the glyphs. Two children that it makes draw pictures and underlines, and take the taps.
#include "host/base/Action.h"
#include "host/canvas/PointerEvents.h"
#include "ui/widgets/text/FixedSizeText.h"
#include "ui/widgets/text/HrefText.h"
#include "ui/widgets/text/ImageFont.h"

namespace VkGUI {

class AdvancedTextImage;
class AdvancedUnderline;

class AdvancedText : public FixedSizeText,
                     public host::IPointerClickHandler,
                     public host::IPointerDownHandler,
                     public host::IPointerUpHandler {
  DESCRIBE(AdvancedText, FixedSizeText)

 public:
  // A link while its boxes are measured.
  struct Href {
    HrefInfo* info = nullptr;
    host::Bounds bounds;  // of its part on `line`
    int line = -1;        // from 1; -1 while no box is open

    void Grow(int onLine, const host::Bounds& glyph);  // another line begins another box
    void Close();
  };

  AdvancedText() { Graphic::RaycastTarget(false); }

  Action<const std::string&> HrefClickEvent;  // with the name of the link
  bool IgnoreVertexCache = false;

  const std::string& text() const override { return originalText_; }  // with its tags and codes
  void text(std::string_view text) override;
  VkGUI::ImageFont* ImageFont() const { return imageFont_; }
  void ImageFont(VkGUI::ImageFont* font);
  const std::vector<HrefInfo>& Hrefs() const { return hrefText_.getHrefList(); }  // their boxes as last drawn

  // A text with links takes taps in any case.
  bool RaycastTarget() const { return raycastTarget_; }
  void RaycastTarget(bool target) override;
  bool RayCastTarget() const { return RaycastTarget(); }
  void RayCastTarget(bool target) { RaycastTarget(target); }

  // Of the pictures.
  bool IgnoreEmojiColor() const { return ignoreEmojiColor_; }
  void IgnoreEmojiColor(bool ignore) {
    ignoreEmojiColor_ = ignore;
    SetVerticesDirty();
  }
  bool IsGradient() const { return isGradient_; }
  void IsGradient(bool gradient) {
    isGradient_ = gradient;
    SetVerticesDirty();
    CheckGradient();
  }
  const host::Color& TopColor() const { return topColor_; }
  void TopColor(const host::Color& color) {
    topColor_ = color;
    SetVerticesDirty();
    CheckGradient();
  }
  const host::Color& BottomColor() const { return bottomColor_; }
  void BottomColor(const host::Color& color) {
    bottomColor_ = color;
    SetVerticesDirty();
    CheckGradient();
  }

  host::RectTransform* CachedRectTransform() const { return rectTransform(); }
  void CheckComponents() {
    CheckImage();
    CheckGradient();
  }
  static UVCorners CalcUV(const host::Sprite& sprite) { return VkGUI::ImageFont::CalcUV(sprite); }
  static void FillUIQuad(host::UIMesh& mesh, std::span<const host::UIVertex> vertices);

  void SetAllDirty() override;
  void SetVerticesDirty() override;
  void OnPointerClick(host::PointerEventData& data) override;
  void OnPointerDown(host::PointerEventData&) override {}  // the press stays here, so that the click comes here
  void OnPointerUp(host::PointerEventData&) override {}
  void Fields(host::FieldList& f) override;

 protected:
  void Awake() override { GenerateText(); }
  void Start() override;
  void OnRectChanged() override;
  void OnPopulateMesh(host::UIMesh& mesh) override;

 private:
  void GenerateText();
  void MoveBehindSymbols(HrefInfo& link) const;
  void PlacePictures(const host::TextGenerator& generator);
  static void MeasureLink(const host::TextGenerator& generator, HrefInfo& link);
  void RefreshUnderline(bool withHref);

  template <class Layer>
  Layer* MakeLayer(std::string_view name);
  void CheckImage();
  void CheckUnderline();
  void CheckGradient();

  Ref<VkGUI::ImageFont> imageFont_;
  std::string originalText_;  // text_ holds what is shown
  bool raycastTarget_ = false, ignoreEmojiColor_ = false, isGradient_ = false;
  host::Color underlineColor_, topColor_, bottomColor_{0, 0, 0, 1};
  Ref<AdvancedUnderline> underlines_;
  Ref<AdvancedTextImage> images_;
  std::vector<SymbolSpriteInfoV2> symbols_;
  HrefText hrefText_;
  std::vector<host::UIVertex> vertImg_;
};

}  // namespace VkGUI
