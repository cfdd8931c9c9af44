#pragma once
#include "host/canvas/Font.h"
#include "ui/widgets/loading/LazyWidget.h"
#include "ui/widgets/text/FixedSizeText.h"

namespace VkGUI {

// A text that loads its font by name once it is enabled, and holds it until it gets another name or is destroyed.
template <class Base>
class LazyFontText : public Base, public LazyWidget {
 public:
  LazyFontText();

  Velkin::Resources::LoadPriority LoadPriority;
  int VisibleLines = 0;  // when it was last drawn

  virtual const std::string& FontName() const { return font_.name; }
  virtual void FontName(const std::string& name);
  void CheckResource() override;
  bool IsLoaded() const { return !font_.loading; }
  void StopLoading();
  void ReleaseFont();
  void OnGetFont(const std::string& name, host::Object* asset);
  void Fields(host::FieldList& f) override;

 protected:
  void Awake() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroyed() override;
  void OnSceneLoaded() override {
    font_.Renew();
    CheckResource();
  }
  void OnPopulateMesh(host::UIMesh& mesh) override;

 private:
  void OnNameSet();
  LazyLoadInfo<host::Font> font_;
};
extern template class LazyFontText<host::Text>;
extern template class LazyFontText<FixedSizeText>;

class LazyLoadText : public LazyFontText<host::Text> {
  DESCRIBE(LazyLoadText, host::Text)
};

class LazyLoadFixedSizeText : public LazyFontText<FixedSizeText> {
  DESCRIBE(LazyLoadFixedSizeText, FixedSizeText)
};

}  // namespace VkGUI
