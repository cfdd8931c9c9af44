#pragma once
#include "host/canvas/UIBehaviour.h"
#include "host/canvas/UIMesh.h"

namespace host {

class Camera;
class Canvas;
class Material;
class Texture;

// Something that a canvas shows. It fills its mesh when marked dirty, before the next frame is drawn; then the mesh
// effects on the same object change it. Requests made while graphics are being rebuilt wait for the next frame.
class Graphic : public UIBehaviour {
  DESCRIBE(Graphic, UIBehaviour)

 public:
  ~Graphic() override;

  const host::Color& Color() const { return color_; }
  virtual void Color(const host::Color& color);
  // One of its own, or the default that all graphics of its kind share; setting none goes back to that.
  host::Material* Material() const;
  virtual void Material(host::Material* material);
  virtual host::Material* DefaultMaterial() const;
  // Whether pointers can hit it.
  bool RaycastTarget() const { return raycastTarget_; }
  virtual void RaycastTarget(bool target) { raycastTarget_ = target; }
  // Whether masks above it cut it.
  bool Maskable() const { return maskable_; }
  void Maskable(bool maskable);

  host::Canvas* Canvas() const;

  virtual void SetAllDirty();
  virtual void SetLayoutDirty();
  virtual void SetVerticesDirty();
  virtual void SetMaterialDirty();

  // None is drawn white.
  virtual host::Texture* MainTexture() const { return nullptr; }
  virtual host::Material* MaterialForDrawing() const { return Material(); }
  // For points inside the rectangle. In screen pixels; an overlay canvas has no camera.
  virtual bool IsRaycastLocationValid(const Vec2& screenPoint, const Camera* camera) const { return true; }
  // Makes the rectangle as large as its content is by itself.
  virtual void SetNativeSize() {}

  // Multiplies the colour without filling the mesh anew; fades there over real or scaled time.
  void CrossFadeColor(const host::Color& target, float duration, bool ignoreTimeScale, bool alphaToo = true);
  void CrossFadeAlpha(float alpha, float duration, bool ignoreTimeScale);
  const host::Color& Tint() const { return tint_; }

  void Fields(FieldList& f) override;

  // As last built; for what draws and tests.
  const UIMesh& Mesh() const { return mesh_; }

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void OnRectChanged() override;
  // The default fills the rectangle with the colour.
  virtual void OnPopulateMesh(UIMesh& mesh);
  Part CanvasPart() const final { return Part::Graphic; }

 private:
  friend class Canvas;
  friend class CanvasTree;
  void Rebuild();
  static void RebuildAll();
  static void FadeAll();
  void StartFade(const host::Color& target, float duration, bool ignoreTimeScale);

  UIMesh mesh_;
  host::Rect meshBox_;
  host::Color color_, tint_;
  Ref<host::Material> material_;
  bool raycastTarget_ = true, maskable_ = true;
  bool stale_ = true, queued_ = false;  // the mesh doesn't fit any more; it waits for its turn
};

// Changes the mesh of the graphic on the same object after it was filled.
class MeshEffect : public UIBehaviour {
  DESCRIBE(MeshEffect, UIBehaviour)

 public:
  virtual void ModifyMesh(UIMesh& mesh) = 0;

 protected:
  void OnEnable() override;
  void OnDisable() override;
  // The mesh has to be made anew.
  void Changed();
  Part CanvasPart() const final { return Part::Effect; }
};

// The graphic once more beneath itself, shifted.
class Shadow : public MeshEffect {
  DESCRIBE(Shadow, MeshEffect)

 public:
  const host::Color& EffectColor() const { return color_; }
  void EffectColor(const host::Color& color);
  const Vec2& EffectDistance() const { return distance_; }
  void EffectDistance(const Vec2& distance);
  // Whether the effect fades with the graphic.
  bool UseGraphicAlpha() const { return useGraphicAlpha_; }
  void UseGraphicAlpha(bool use);

  void ModifyMesh(UIMesh& mesh) override;
  void Fields(FieldList& f) override;

 private:
  host::Color color_{0, 0, 0, 0.5f};
  Vec2 distance_{1, -1};
  bool useGraphicAlpha_ = true;
};

// Shadows to all four corners.
class Outline : public Shadow {
  DESCRIBE(Outline, Shadow)

 public:
  void ModifyMesh(UIMesh& mesh) override;
};

}  // namespace host
