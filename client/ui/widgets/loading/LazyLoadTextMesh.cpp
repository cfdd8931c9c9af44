/*
 * Loads up to three assets for a text mesh and holds back the base class until none is pending.
 * Before that, answers are only stored; MakeFont() then applies them together and enables the mesh
 * once. Later answers are applied as they arrive. CheckResource() is the common path for enabling,
 * renaming and scene loads.
 */
#include "ui/widgets/loading/LazyLoadTextMesh.h"

#include "host/canvas/Font.h"
#include "resources/ObjectResource.h"

namespace VkGUI {

REGISTER(LazyLoadTextMesh);

LazyLoadTextMesh::LazyLoadTextMesh() : LoadPriority(Velkin::Resources::LoadPriorityDef::UIFont) {}

void LazyLoadTextMesh::Apply(host::FontAsset* font) { Font(font ? font->font.get() : nullptr); }

void LazyLoadTextMesh::CheckResource() {
  if (font_.dirty) font_.Request<host::Object>({this, &LazyLoadTextMesh::OnGetFont}, LoadPriority);
  if (material_.dirty) material_.Request<host::Object>({this, &LazyLoadTextMesh::OnGetMaterial}, LoadPriority);
  if (spriteAsset_.dirty) spriteAsset_.Request<host::Object>({this, &LazyLoadTextMesh::OnGetSpriteAsset}, LoadPriority);
  // With three empty names no answer will ever come to start the text.
  MakeFont();  // there may be nothing to wait for
}

void LazyLoadTextMesh::OnGet(auto& info, const std::string& name, host::Object* asset) {
  // Accept() has to run first even while the text sleeps, since it is what ends the wait and takes
  // the reference.
  if (info.Accept(*this, name, asset) && isAwake_) Apply(info.result.get());
  MakeFont();
}
void LazyLoadTextMesh::OnGetFont(const std::string& name, host::Object* asset) { OnGet(font_, name, asset); }
void LazyLoadTextMesh::OnGetMaterial(const std::string& name, host::Object* asset) { OnGet(material_, name, asset); }
void LazyLoadTextMesh::OnGetSpriteAsset(const std::string& name, host::Object* asset) { OnGet(spriteAsset_, name, asset); }

void LazyLoadTextMesh::MakeFont() {
  if (isAwake_ || !IsLoaded()) return;
  // An asset that isn't held is skipped, so what the mesh had before stays.
  if (font_.loaded) Apply(font_.result.get());
  if (material_.loaded) Apply(material_.result.get());
  if (spriteAsset_.loaded) Apply(spriteAsset_.result.get());
  isAwake_ = true;
  if (IsEnable()) TextMesh::OnEnable();
}

void LazyLoadTextMesh::StopLoading() {
  if (font_.loading) ReleaseFont();
  if (material_.loading) ReleaseMaterial();
  if (spriteAsset_.loading) ReleaseSpriteAsset();
}

void LazyLoadTextMesh::Awake() {
  if (font_.dirty) OnNameSet(font_);
  if (material_.dirty) OnNameSet(material_);
  if (spriteAsset_.dirty) OnNameSet(spriteAsset_);
}

void LazyLoadTextMesh::OnEnable() {
  Join();
  // On the first enabling this is skipped, and MakeFont() makes the call when the wait ends. Later
  // MakeFont() returns early, so the base is enabled once either way.
  if (isAwake_) TextMesh::OnEnable();
  OnSceneLoaded();
}

void LazyLoadTextMesh::OnDisable() {
  Leave();
  // A text that never started was never enabled in the base class either.
  if (isAwake_) TextMesh::OnDisable();
}

void LazyLoadTextMesh::OnDestroyed() {
  ReleaseFont();
  ReleaseSpriteAsset();
  ReleaseMaterial();
  TextMesh::OnDestroyed();
}

void LazyLoadTextMesh::Fields(host::FieldList& f) {
  TextMesh::Fields(f);
  f("fontName", font_.name);
  f("materialName", material_.name);
  f("spriteAssetName", spriteAsset_.name);
  f("loadPriority", LoadPriority);
}

}  // namespace VkGUI
