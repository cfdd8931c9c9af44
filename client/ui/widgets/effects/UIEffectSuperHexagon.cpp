/*
 * Draws a hexagon effect through a child image that fills its node. Start puts this instance's
 * settings into the static Change values, then builds the material, the texture and the image.
 * Update moves the running value on, copies the statics back into the instance and lets
 * WriteMaterial hand them to the shader. At the end of a run the image is disabled, which makes
 * Update idle until OnDisable enables it again for the next showing.
 */
#include "ui/widgets/effects/UIEffectSuperHexagon.h"

#include "engine/core/D.h"
#include "host/base/Clock.h"
#include "host/canvas/RectTransform.h"
#include "host/objects/Copies.h"
#include "host/objects/GameObject.h"

using Hexagon = UIEffectSuperHexagon;

REGISTER(UIEffectSuperHexagon);

float Hexagon::ChangeBorderSize = 1, Hexagon::ChangeSpotSize = 1, Hexagon::ChangeAlphaHexa = 1;
float Hexagon::ChangeValue = 0, Hexagon::ChangeRadius = 0;
host::Color Hexagon::ChangeBorderColor{0, 0, 0, 0}, Hexagon::ChangeHexaColor{0, 0, 0, 0};
host::Vec2 Hexagon::Changecenter{0};
Ref<host::Texture> Hexagon::spriteTexture2D;

void Hexagon::Start() {
  Changecenter = center;
  ChangeRadius = Radius;
  ChangeValue = HexaSize;
  ChangeAlphaHexa = _AlphaHexa;
  ChangeBorderSize = _BorderSize;
  ChangeBorderColor = _BorderColor;
  ChangeHexaColor = _HexaColor;
  ChangeSpotSize = _SpotSize;
  if (!SCShader) SCShader = host::Shader::Find("SuperHexagon");
  if (!SCShader) VlkGame::D::Error("[UIEffectSuperHexagon] {0} lacks the shader SuperHexagon", Name());
  // The image stays null on this way out, which Update, OnDisable and OnCopied check for.
  if (!SCShader || !host::RenderTexture::Supports(host::TextureFormat::Rgba8)) return Enabled(false);

  SCMaterial = new host::Material(SCShader.get());
  renderTexture = new host::RenderTexture(256, 256, false);
  if (SCMaterial->HasProperty("_MainTex")) SCMaterial->SetTexture("_MainTex", renderTexture);
  image = host::GameObject::CreateWith<host::RectTransform>("EffectImage", transform())->AddComponent<host::Image>();
  image->Material(SCMaterial);
  // Anchors at opposite corners and no extra size keep the image as large as its parent.
  image->rectTransform()->Anchors(host::Vec2(0), host::Vec2(1));
  image->rectTransform()->SizeDelta(host::Vec2(0));
}

void Hexagon::Update() {
  if (!image || !image->Enabled()) return;
  float seconds = host::Clock::DeltaTime();
  // From -0.1 to 1 at 4 a second, a run takes about 0.275 s. The static is advanced, since the
  // copy below overwrites Radius.
  if (effectType == EffectType::Radius && (ChangeRadius += 4 * seconds) > 1) {
    ChangeRadius = -0.1f;
    image->Enabled(false);
  }
  // From 0 to -2 at 4 a second, a run takes half a second. The reset value still goes to the
  // material in this update.
  if (effectType == EffectType::Progress && (_Progress -= 4 * seconds) < -2) {
    _Progress = 0;
    image->Enabled(false);
  }
  center = Changecenter;
  Radius = ChangeRadius;
  HexaSize = ChangeValue;
  _AlphaHexa = ChangeAlphaHexa;
  _BorderSize = ChangeBorderSize;
  _BorderColor = ChangeBorderColor;
  _HexaColor = ChangeHexaColor;
  _SpotSize = ChangeSpotSize;
  if ((TimeX += seconds) > 100) TimeX = 0;
  WriteMaterial();
}

void Hexagon::WriteMaterial() {
  host::Material& material = *SCMaterial;
  static const host::PropertyId numbers[] = {"_TimeX",      "_Value",     "_PositionX", "_PositionY", "_Radius",
                                             "_BorderSize", "_AlphaHexa", "_SpotSize",  "_Progress"};
  static const host::PropertyId border = "_BorderColor", inside = "_HexaColor", resolution = "_ScreenResolution";
  // Paired with the names by index, so both lists need the same order and length: HexaSize, the
  // second, goes to "_Value".
  const float values[] = {TimeX, HexaSize, center.x, center.y, Radius, _BorderSize, _AlphaHexa, _SpotSize, _Progress};
  for (size_t i = 0; i < std::size(values); ++i) material.SetFloat(numbers[i], values[i]);
  material.SetColor(border, _BorderColor);
  material.SetColor(inside, _HexaColor);
  material.SetVector(resolution, {renderTexture->Width(), renderTexture->Height(), 0, 0});
}

void Hexagon::OnDisable() {
  if (image) image->Enabled(true);
  _Progress = 0;
  Radius = -1;
  ChangeRadius = -0.1f;
}
void Hexagon::OnDestroy() {
  // Start made both with new, and they belong to this component alone.
  host::DestroyNow(SCMaterial);
  host::DestroyNow(renderTexture);
}
// The copy makes its own, and runs from the start.
void Hexagon::OnCopied(const host::Copies& copies) {
  // No image means that Start has not run or gave up, so there is no child to remove.
  if (!image) return;
  host::DestroyNow(copies.Of(image->gameObject()));
  // The original may be in the middle of a run, at -1.2 for example.
  copies.Of(this)->_Progress = 0;
}

void Hexagon::Fields(host::FieldList& f) {
  f("SCShader", SCShader);
  f("effectType", effectType);
  f("center", center);
  f("Radius", Radius);
  f("Progress", _Progress);
  f("HexaSize", HexaSize);
  f("AlphaHexa", _AlphaHexa);
  f("BorderSize", _BorderSize);
  f("SpotSize", _SpotSize);
  f("BorderColor", _BorderColor);
  f("HexaColor", _HexaColor);
}
