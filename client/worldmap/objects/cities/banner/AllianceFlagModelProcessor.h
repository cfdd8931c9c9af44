#pragma once
#include <array>
#include <memory>

#include "host/draw/Renderer.h"
#include "resources/handles/ObjectRes.h"

namespace SlgGame {

// Dresses a model's flags in a banner: InitFlagRoot once the model has loaded, then SetAllianceFlag; Dispose before it goes.
// A banner is put on as a whole, once its pictures have come. Until a model has its first, the flags are hidden.
class AllianceFlagModelProcessor : public host::Tracked {
 public:
  bool DataInvalid = true;  // its owner's note that the banner must be set again

  void InitFlagRoot(host::GameObject* root);  // each of its children is a flag
  void SetAllianceFlag(const std::string& frameImg, const std::string& shapeImg, const std::string& patternImg,
                       const host::Color& color);
  void Dispose();

 private:
  void CollectRenderers();
  void PutOn();
  void LeaveModel();

  std::array<std::unique_ptr<ObjectRes>, 3> images_;  // frame, shape, pattern
  host::Color color_;
  bool wears_ = false;
  Ref<host::Transform> _flagRoot;
  std::vector<Ref<host::Renderer>> _flagRendererList;
};

}  // namespace SlgGame
