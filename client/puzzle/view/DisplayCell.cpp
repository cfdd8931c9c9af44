/*
 * Builds a tile in two loads, the end of the first starting the second: the prefab's object is
 * placed and named, then its skeleton is frozen on "idle".
 */
#include "puzzle/view/DisplayCell.h"

#include "host/objects/GameObject.h"
#include "puzzle/board/Cell.h"

namespace Assets::AOTAssembly::Game::Link {

DisplayCell::DisplayCell(Cell* cell, host::GameObject* parent) : cell(cell) {
  root = parent;
  CreateCell();
}

void DisplayCell::CreateCell() {
  Destroy();
  Load("Cell.prefab", {this, &DisplayCell::OnLoadCellEnd});
}

void DisplayCell::OnLoadCellEnd() {
  // The cell may be gone by the time the prefab arrives.
  if (!cell) return;
  Place(*Object(), root->transform(), PointOf(cell->Pos, 0), baseScale);
  Object()->Name("cell" + cell->Pos.ToString());
  LoadSkeleton("Line_icon_diban.prefab", ESpineType::Other, 1, {this, &DisplayCell::SpineLoadEnd});
}

void DisplayCell::SpineLoadEnd() {
  spine->SetSkin("default", true);
  PlayAndFreeze("idle", false);
}

void DisplayCell::PlayTweenScale(DisplayChipScaleType type) {
  using enum DisplayChipScaleType;
  if (type == curScaleType) return;
  DisplayChipScaleType before = std::exchange(curScaleType, type);
  TweenToScale(type, baseScale);
  if (type == Big && Graphic()) {
    // A freeze still pending from "idle" would stop the new animation, so it is cancelled before
    // the skeleton is released.
    CancelFreeze();
    Unfreeze();
    spine->PlayUIAnimation("dakai", false);
  } else if (type == Nomal && before == Big) {
    PlayAndFreeze("idle", false);
  }
}

}  // namespace Assets::AOTAssembly::Game::Link
