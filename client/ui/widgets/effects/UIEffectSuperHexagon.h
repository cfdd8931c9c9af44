#pragma once
#include "host/canvas/Image.h"
#include "host/draw/Material.h"
#include "host/draw/Texture.h"

// A wipe of hexagons over its node, which takes all touches while it runs: once each time the node is shown. The shader is
// "SuperHexagon". All wipes share one set of values; the one that starts puts its own there.
class UIEffectSuperHexagon : public host::Component {
  DESCRIBE(UIEffectSuperHexagon, host::Component)

 public:
  enum class EffectType { Progress, Radius };  // which of the two runs

  static float ChangeBorderSize, ChangeSpotSize, ChangeAlphaHexa, ChangeValue, ChangeRadius;
  static host::Color ChangeBorderColor, ChangeHexaColor;
  static host::Vec2 Changecenter;
  static Ref<host::Texture> spriteTexture2D;  // for the owner

  Ref<host::Shader> SCShader;
  float _AlphaHexa = 1, HexaSize = 2.5f, _BorderSize = 1, _SpotSize = 2.5f;
  host::Color _BorderColor{0.75f, 0.75f, 1, 1}, _HexaColor{0, 0.5f, 1, 1};
  float _Progress = 0;  // runs to -2
  host::Vec2 center{0.5f};
  float Radius = -0.1f;  // runs to 1
  EffectType effectType = EffectType::Progress;
  Ref<host::Image> image;

  void Fields(host::FieldList& f) override;

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Start() override;
  void Update() override;
  void OnDisable() override;
  void OnDestroy() override;
  void OnCopied(const host::Copies& copies) override;

 private:
  void WriteMaterial();

  float TimeX = 1;
  Ref<host::Material> SCMaterial;
  Ref<host::RenderTexture> renderTexture;
};
