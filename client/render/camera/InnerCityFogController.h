#pragma once
#include <span>
#include <vector>

#include "host/draw/Material.h"
#include "host/draw/Mesh.h"
#include "host/draw/Texture.h"
#include "host/objects/Component.h"

// Keeps a picture of the inner city's blocks in which white is fog, and paints unlocked land into it, outwards from a point.
// Places are in blocks. Fog that doesn't change costs nothing.
class InnerCityFogController : public host::Component {
  DESCRIBE(InnerCityFogController, host::Component)

 public:
  using Vec2 = host::Vec2;

  // The first that woke and still lives.
  static InnerCityFogController* GetInst();
  void ForceAwake();

  float dissolveSpeed = 1;  // blocks a second
  float fadeRadius = 0, quadSize = 2;
  // The brush. It reads "_InnerCityDissolveParams": middle, outer and inner radius, where the picture reaches from -1 to 1.
  Ref<host::Mesh> mesh;
  Ref<host::Material> mat;

  // All is fog again, but for `points`. The picture keeps the size that it got first.
  void InitAndClear(int width, int height, std::span<const Vec2> points, int pixelPerBlock);
  void DetectArea(Vec2 center, std::span<const Vec2> points, bool needAnim);
  void ClearAllFog(Vec2 center, bool needAnim);
  void ForceRefresh() { Update(); }
  host::RenderTexture* GetControlTex() const { return controlTex; }
  float DataWidth() const { return blocks_.x; }
  float DataHeight() const { return blocks_.y; }
  Vec2 ConvertPointToProjectUV(Vec2 point) const { return (point + 0.5f) * perBlock_ - 1.0f; }

  void Fields(host::FieldList& f) override;

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Awake() override;
  void Update() override;
  void OnDestroyed() override {
    Component::OnDestroyed();
    host::DestroyNow(controlTex);
  }

 private:
  static constexpr size_t MAX_INSTANCTING_COUNT = 512;
  struct DissolveArea {
    Vec2 center;
    std::vector<host::Mat4> matrixList;
    float radius, reached;
  };

  void Add(Vec2 center, std::vector<host::Mat4> brushes, float radius, bool needAnim);
  void Draw(const DissolveArea& area);

  std::vector<DissolveArea> list;
  Ref<host::RenderTexture> controlTex;
  Vec2 blocks_{0}, perBlock_{0};
};

// Gives that picture to the shared material of its renderer, as "_FogControlTex". It must be there by then.
class InnerCityFogPlayer : public host::Component {
  DESCRIBE(InnerCityFogPlayer, host::Component)

 public:
  void ForceAwake();

 protected:
  void Awake() override { ForceAwake(); }
};
