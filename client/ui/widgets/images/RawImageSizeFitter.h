#pragma once
#include "host/canvas/Image.h"

namespace SlgGame {

// Keeps the raw image of its object as large as its texture, from its start until it is first disabled.
class RawImageSizeFitter : public host::Component {
  DESCRIBE(RawImageSizeFitter, host::Component)

 public:
  void AutoSizeFitter();
  void OnLayoutDirty() { AutoSizeFitter(); }

 protected:
  void Start() override;
  void OnDisable() override;

 private:
  Ref<host::RawImage> rawImage_;
  bool fitting_ = false;
};

}  // namespace SlgGame
