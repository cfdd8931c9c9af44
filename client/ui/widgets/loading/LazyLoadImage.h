#pragma once
#include <string>

#include "host/base/Action.h"
#include "host/canvas/Image.h"

namespace Velkin::Resources {
enum class LoadPriority : int32_t;
}

namespace VkGUI {

// An image that loads its sprite by name, once it is first active. It holds the sprite until it gets another name or is
// destroyed.
class LazyLoadImage : public host::Image {
  DESCRIBE(LazyLoadImage, host::Image)

 public:
  Velkin::Resources::LoadPriority LoadPriority{15};  // high
  bool DynSize = false;                              // takes the sprite's size
  Func<void, const std::string&> OnLoaded;
  Func<void, LazyLoadImage*> ReleaseResAction;  // it has given its sprite back

  const std::string& SpriteName() const { return spriteName_; }
  void SpriteName(const std::string& name);
  void LoadSprite();  // where that is still to do
  bool IsLoaded() const { return state_ != State::Wanted && state_ != State::Loading; }
  void StopLoading();
  void Fields(host::FieldList& f) override;

 protected:
  void Awake() override;
  void OnEnable() override;
  void OnDestroy() override;

 private:
  enum class State : uint8_t { Idle, Wanted, Loading, Loaded };
  void ReleaseSprite();
  void OnGetSprite(const std::string& name, host::Sprite* sprite);

  std::string spriteName_;
  State state_ = State::Idle;
};

}  // namespace VkGUI
