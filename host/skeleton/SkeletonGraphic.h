#pragma once
#include "host/canvas/Graphic.h"
#include "host/skeleton/SkeletonPlayer.h"

namespace host {

// A skeleton on a canvas, around the pivot of its rectangle. While it is frozen or rests it costs what a picture costs;
// a new colour or skin still shows.
class SkeletonGraphic : public Graphic {
  DESCRIBE(SkeletonGraphic, Graphic)

 public:
  SkeletonGraphic();

  SkeletonData* Data() const { return data_; }
  void Data(SkeletonData* data) {
    data_ = data;
    Initialize();
  }
  SkeletonPlayer& Player();
  // Starts anew in the setup pose and the initial skin, with nothing playing.
  void Initialize();
  std::string InitialSkin;

  bool Freeze() const { return frozen_; }
  void Freeze(bool frozen);

  host::Texture* MainTexture() const override;
  void Fields(FieldList& f) override;

 protected:
  void OnEnable() override;
  void OnDestroyed() override;
  void OnPopulateMesh(UIMesh& mesh) override;

 private:
  void OnPlayerChanged();
  void Wake();
  bool Moves() const { return !frozen_ && ActiveAndEnabled() && !player_.Rests(); }
  static void AdvanceAll();

  Ref<SkeletonData> data_;
  SkeletonPlayer player_;
  bool frozen_ = false, awake_ = false;  // it is among those that each frame moves on
};

}  // namespace host
