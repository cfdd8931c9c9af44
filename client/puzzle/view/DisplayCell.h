#pragma once
#include "puzzle/view/SkeletonView.h"

namespace Assets::AOTAssembly::Game::Link {

// The tile under a chip. It lights up while its chip is in the chain.
class DisplayCell : public SkeletonView {
 public:
  DisplayCell(Cell* cell, host::GameObject* parent);
  void CreateCell();
  void Destroy() { Unload(); }
  void PlayTweenScale(DisplayChipScaleType type);

  Ref<Cell> cell;
  host::Vec3 baseScale{1};
  DisplayChipScaleType curScaleType = DisplayChipScaleType::None;

 private:
  void OnLoadCellEnd();
  void SpineLoadEnd();
};

}  // namespace Assets::AOTAssembly::Game::Link
