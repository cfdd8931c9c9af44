#pragma once
#include <memory>

#include "puzzle/spine/SpineInstance.h"
#include "puzzle/view/DisPlayEvents.h"
#include "resources/GameObjectResource.h"

namespace VkGUI {
class TweenScale;
}

namespace Assets::AOTAssembly::Game::Link {

using Chess::Common::ESpineType;
using Chess::Common::SpineInstance;
using Velkin::Resources::GameObjectResource;

// What the views of chips and cells have in common: an object on the board with a skeleton below it. Both take some
// frames to come; what needs them does nothing until then.
class SkeletonView : public host::Tracked {
 public:
  // From cell to cell, and what a finger can hit of one.
  static constexpr int32_t ChipWidthSize = 127, ChipHeightSize = 128, width = 116;
  static host::Vec3 PointOf(Position pos, float layer) {
    return {float(pos.X()) * ChipWidthSize, float(pos.Y()) * ChipHeightSize, layer};
  }
  static void PlaySound(int32_t cue);
  // What hangs on the board is destroyed with the screen before its view hears of it: then there is none to give back.
  static void GiveBack(const std::string& asset, host::GameObject* instance);
  // How many there were: what was lost before one is owed to nobody after it.
  static int32_t Restarts();
  static std::unique_ptr<GameObjectResource> NewResource(const std::string& asset);
  // Below `parent`, active, and at its own size unless told otherwise.
  static void Place(host::GameObject& object, host::Transform* parent, const host::Vec3& point,
                    const host::Vec3& scale = host::Vec3(1));

  virtual ~SkeletonView() { Unload(); }

  host::GameObject* Object() const { return resource_ ? resource_->GameObject() : nullptr; }
  host::SkeletonGraphic* Graphic() const { return spine ? spine->UIGraphic() : nullptr; }

  Ref<host::GameObject> root;
  Ref<SpineInstance> spine;
  Ref<VkGUI::TweenScale> tweenScale;

 protected:
  // `loaded` only where the object came.
  void Load(const std::string& asset, Func<void> loaded);
  void LoadSkeleton(const std::string& asset, ESpineType type, float scale, Func<void> loaded);
  void Unload();
  bool Loads() const { return resource_ != nullptr; }

  // Plays it once, and stops the skeleton as soon as that shows: most of a board rests most of the time.
  void PlayAndFreeze(std::string_view name, bool clearTracks);
  void CancelFreeze();
  void Unfreeze();
  // A tenth larger in the chain, and back.
  void TweenToScale(DisplayChipScaleType type, const host::Vec3& baseScale);

 private:
  void RequestFreeze();
  void Freeze();

  std::unique_ptr<GameObjectResource> resource_;
};

}  // namespace Assets::AOTAssembly::Game::Link
