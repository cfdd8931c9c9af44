/*
 * Gives two kinds of text a font that is loaded by name. A new name marks the load as wanted,
 * CheckResource() sends the request once the text is enabled, and OnGetFont() puts the accepted
 * font on the base text. Disabling keeps both the wait and the font; renaming or destruction gives
 * them up.
 */
#include "ui/widgets/loading/LazyLoadText.h"

#include "resources/ObjectResource.h"

namespace VkGUI {

REGISTER(LazyLoadText);
REGISTER(LazyLoadFixedSizeText);

template <class Base>
LazyFontText<Base>::LazyFontText() : LoadPriority(Velkin::Resources::LoadPriorityDef::UIFont) {}

template <class Base>
void LazyFontText<Base>::FontName(const std::string& name) {
  if (name == font_.name) return;
  ReleaseFont();
  font_.name = name;
  OnNameSet();
}

template <class Base>
void LazyFontText<Base>::OnNameSet() {
  if (font_.name.empty()) {
    font_.Stop();
    // Only an empty name takes the font off here; with another name the old font stays set until
    // the answer.
    return Base::Font(nullptr);
  }
  font_.Begin();
  if (IsEnable()) CheckResource();
}

template <class Base>
void LazyFontText<Base>::CheckResource() {
  if (font_.dirty) font_.template Request<host::Object>({this, &LazyFontText::OnGetFont}, LoadPriority);
}

template <class Base>
void LazyFontText<Base>::OnGetFont(const std::string& name, host::Object* asset) {
  if (font_.Accept(*this, name, asset)) Base::Font(font_.result);
}

template <class Base>
void LazyFontText<Base>::ReleaseFont() {
  font_.Release();
  font_.name.clear();
}

template <class Base>
void LazyFontText<Base>::StopLoading() {
  if (font_.loading) ReleaseFont();
}

template <class Base>
void LazyFontText<Base>::Awake() {
  // The name may have been filled in through Fields(), past the setter. A request already sent has
  // cleared dirty and isn't repeated.
  if (font_.dirty) OnNameSet();
}

template <class Base>
void LazyFontText<Base>::OnEnable() {
  // Joining comes first, as IsEnable() is false until then.
  Join();
  Base::OnEnable();
  OnSceneLoaded();
}

template <class Base>
void LazyFontText<Base>::OnDisable() {
  Leave();
  Base::OnDisable();
}

template <class Base>
void LazyFontText<Base>::OnDestroyed() {
  ReleaseFont();
  Base::OnDestroyed();
}

template <class Base>
void LazyFontText<Base>::OnPopulateMesh(host::UIMesh& mesh) {
  Base::OnPopulateMesh(mesh);
  if (Base::Font()) VisibleLines = int(Base::CachedGenerator().Lines().size());
}

template <class Base>
void LazyFontText<Base>::Fields(host::FieldList& f) {
  Base::Fields(f);
  f("fontName", font_.name);
  f("loadPriority", LoadPriority);
}

// The member bodies are only in this file, so another base needs its own instantiation here.
template class LazyFontText<host::Text>;
template class LazyFontText<FixedSizeText>;

}  // namespace VkGUI
