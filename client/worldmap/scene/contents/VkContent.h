/*
 * Declares a content that owns a single visual, described by a parameter block and reached through
 * a handle. Initialize comes before OnInit, which passes the parameters on.
 */
#pragma once
#include "worldmap/scene/layers/Content.h"
#include "worldmap/view/visuals/SimpleGameObjParam.h"

namespace Velkin::BigSceneFx {

// Shows one template. Take it from ObjectPool<VkContent>.
class VkContent : public Content {
 public:
  // What OnHide switches off: nothing, only the rendering, or the visibility of the object itself.
  enum class HideMethod : int32_t { DoNothing, RenderDisable, InActive };

  void Initialize(const std::string& resName, int layer, Resources::LoadPriority priority, HideMethod hideMethod,
                  const Vec3& position, const host::Quat& rotation, const Vec3& scale);
  std::string GetDebugString() const;

  using Content::Name;
  const std::string& Name() override;
  Vec3 GetPosition() const override { return _param.Position(); }
  void Preload() override;
  bool IsLoaded() const override;
  void OnInit() override;
  void OnShow() override;
  void OnHide() override;
  void OnRelease() override;
  void Free() override;

 private:
  // Renewed by OnInit whenever it is no longer valid.
  int _objHandle = 0;
  View::SimpleGameObjParam _param;
  HideMethod _hideMethod = HideMethod::DoNothing;
};

}  // namespace Velkin::BigSceneFx
