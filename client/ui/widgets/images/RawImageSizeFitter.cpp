/*
 * Sets the raw image back to its native size whenever its layout becomes dirty.
 */
#include "ui/widgets/images/RawImageSizeFitter.h"

#include "host/objects/GameObject.h"

namespace SlgGame {

REGISTER(RawImageSizeFitter);

void RawImageSizeFitter::Start() {
  rawImage_ = GetComponent<host::RawImage>();
  if (rawImage_) rawImage_->LayoutDirtied += {this, &RawImageSizeFitter::OnLayoutDirty};
  AutoSizeFitter();
}

void RawImageSizeFitter::OnDisable() {
  if (rawImage_) rawImage_->LayoutDirtied -= {this, &RawImageSizeFitter::OnLayoutDirty};
  rawImage_ = nullptr;
}

void RawImageSizeFitter::AutoSizeFitter() {
  // Setting the size can dirty the layout and lead back here; the flag ends that loop.
  if (!rawImage_ || fitting_) return;
  fitting_ = true;
  rawImage_->SetNativeSize();
  fitting_ = false;
}

}  // namespace SlgGame
