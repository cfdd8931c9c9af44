/*
 * Keeps the board's views in step with the events of the puzzle logic. OnLevelSetup builds a view
 * for each chip that shows and a DisplayCell for each cell without a block; later events find
 * their view by its chip. displayChipDic owns the current views, RemoveView moves them to
 * leaving_, and Update frees them there once nothing of them shows. curDropList only points to
 * views that are falling. Loading or scaling a view can raise events that begin another level, so
 * several methods are built to have the board change under them.
 */
#include "puzzle/view/DisplayLevel.h"

#include "engine/core/D.h"
#include "engine/core/TimerMod.h"
#include "facade/CardBattle.h"
#include "facade/Wiring.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/RectTransform.h"
#include "host/draw/Camera.h"
#include "puzzle/board/ChessBoard.h"
#include "puzzle/level/Level.h"
#include "puzzle/view/DisplayChip.h"
#include "puzzle/view/DisplayChipBroken.h"
#include "puzzle/view/GeneralInput.h"
#include "ui/framework/FrameMgr.h"

using host::GameObject;

namespace Assets::AOTAssembly::Game::Link {
namespace {

constexpr int32_t kLandingSound = 810010;
constexpr float kLightDelay = 0.2f;

}  // namespace

void DisplayLevel::Start() { Listen(true); }

void DisplayLevel::OnDestroy() {
  // Unhooked first, so that nothing raised while the views go can call back into this object.
  Listen(false);
  Clear();
}

// Connects and disconnects through one list, so a handler added here is also taken off again in
// OnDestroy.
void DisplayLevel::Listen(bool listen) {
  const SlgGame::Wiring wire{listen};
  auto& level = LevelLogicDelegate::Inst();
  auto& cells = CellLogicDelegate::Inst();
  wire(level.OnLevelSetup, {this, &DisplayLevel::OnLevelSetup});
  wire(level.OnReshuffle, {this, &DisplayLevel::OnReshuffle});
  wire(level.OnWaitStateEnter, {this, &DisplayLevel::OnWaitStateEnter});
  wire(level.OnWaitStateExit, {this, &DisplayLevel::OnWaitStateExit});
  wire(cells.OnCellChipSpawnFromBirthPoint, {this, &DisplayLevel::OnCellChipSpawnFromBirthPoint});
  wire(cells.OnCellChipSpawn, {this, &DisplayLevel::OnCellChipSpawn});
  wire(cells.OnCellChipDrop, {this, &DisplayLevel::OnCellChipDrop});
  wire(cells.OnCellChipDropEnd, {this, &DisplayLevel::OnCellChipDropEnd});
  wire(cells.OnCellChipDestroy, {this, &DisplayLevel::OnCellChipDestroy});
  wire(cells.OnChipDamage, {this, &DisplayLevel::OnChipDamage});
  wire(BonusLogicDelegate::Inst().OnBonusBombFire, {this, &DisplayLevel::OnBonusBombFire});
  wire(SlgGame::Facade::CardBattle::SetBallLightEffect, {this, &DisplayLevel::BuffStateChangeByLight});
  wire(DisPlayEvents::OnDisplayChipScaleTypeChgAct, {this, &DisplayLevel::OnDisplayChipScaleTypeChg});
  wire(DisPlayEvents::DisplayClearData, {this, &DisplayLevel::DisplayClearData});
}

void DisplayLevel::Update() {
  FollowCanvas();
  // The list is walked directly, so a view's Update must not lead to a call that adds to it or
  // removes from it.
  for (DisplayChipBase* view : curDropList) view->Update();
  std::erase_if(leaving_, [](const auto& view) { return view->IsGone(); });
}

void DisplayLevel::Clear() {
  ClearViews();
  DisplayClearData();
}

// The chips' views stay in memory until the next frame: one of them may be calling the game just now.
void DisplayLevel::ClearViews() {
  // Cuts short what was still playing. This has to come before the loop below, which adds to
  // leaving_ itself and destroys each view as it does so.
  for (const auto& view : leaving_) view->Destroy(true);
  while (!displayChipDic.empty()) RemoveView(displayChipDic.back().first, true, nullptr);
  displayCellDic.clear();
  rectDic.clear();
  longestPath.clear();
}

bool DisplayLevel::FindRoots() {
  if (root) return true;
  const std::string path = "UI Root/UI-Link/mask/root";
  rootBlock = GameObject::Find(path + "/block");
  cellRoot = GameObject::Find(path + "/cells");
  if (!rootBlock || !cellRoot) {
    VlkGame::D::Error("The puzzle can't be shown: {0} lacks block or cells", path);
    return false;
  }
  // Set last, once the other two are found. A root that is set thus means that all three are
  // there, and after a failure the next level searches again.
  root = GameObject::Find(path);
  canvas_ = root->transform()->Parent()->GetComponent<host::Canvas>();
  FollowCanvas();
  return true;
}

// A screen that opens again over another one is raised with all its canvases.
void DisplayLevel::FollowCanvas() {
  if (!canvas_ || sortingOrder == canvas_->SortingOrder()) return;
  sortingOrder = canvas_->SortingOrder();
  for (const auto& [chip, view] : displayChipDic) view->sortingOrder = sortingOrder;
}

void DisplayLevel::OnLevelSetup(Level* level) {
  // The old views go while chessBoard is still the old board.
  ClearViews();
  CurrentLightBuff = 0;
  chessBoard = level->ChessBoard();
  if (GeneralInput::Inst()) GeneralInput::Inst()->Enable(false);  // it may have to be shuffled first
  // chessBoard is set by now, so Spawn tests the root as well.
  if (!FindRoots()) return;
  for (Cell* cell : chessBoard->Cells()) {
    bool blocked = false;
    // A chip may load at once, and whoever hears of it may begin another level: this one's cells are then on no board any more.
    auto anotherBegan = [&] { return cell->Container != chessBoard; };
    cell->ForeachChip([&](ICellChip* chip) {
      if (anotherBegan()) return;
      // Stays true for the rest of the cell: the block and the chips visited after it go under
      // rootBlock, and the cell gets no DisplayCell.
      blocked |= chip->ChipType() == Link_Block;
      if (!AddView(cell, chip, blocked ? rootBlock : root, std::nullopt, 0)) VlkGame::D::Error("displayChip=null");
    });
    // The inner call has built the new board by now. Going on would put old cells into
    // displayCellDic.
    if (anotherBegan()) return;
    if (!blocked) displayCellDic[cell->Pos] = std::make_unique<DisplayCell>(cell, cellRoot);
  }
  host::Canvas::ForceUpdateCanvases();  // a screen that has just opened hasn't got its size yet
  RefreshRect();
}

std::unique_ptr<DisplayChipBase> DisplayLevel::GetDisplayChip(const ICellChip& chip) {
  switch (chip.ChipType()) {
    case CtColor:
    case CtBonus: return std::make_unique<DisplayChip>();
    case Link_Broken: return std::make_unique<DisplayChipBroken>();
    case Link_Block: return std::make_unique<DisplayChipBlock>();
    default: return nullptr;
  }
}

DisplayChipBase* DisplayLevel::ViewOf(const ICellChip* chip) const {
  auto found = displayChipDic.find(chip);
  return found == displayChipDic.end() ? nullptr : found->second.get();
}

// None as well without a board, outside of it, or for a cell whose first chip has no view.
DisplayChipBase* DisplayLevel::GetChip(Position position) const {
  Cell* cell = chessBoard ? chessBoard->GetCell(position) : nullptr;
  return cell ? ViewOf(cell->FirstChip()) : nullptr;
}

DisplayChipBase* DisplayLevel::AddView(Cell* cell, ICellChip* chip, GameObject* parent, std::optional<Position> birth,
                                       int32_t skillEffectId) {
  std::unique_ptr<DisplayChipBase> made = GetDisplayChip(*chip);
  if (!made) return nullptr;
  // It belongs to the board before it loads: whoever hears of its scale then may start another level, which clears this one.
  DisplayChipBase* view = (displayChipDic[chip] = std::move(made)).get();
  // This may clear the very view it sets up. The pointer still holds on return, since cleared
  // views wait in leaving_ until Update.
  view->SetData(cell, chip, parent, sortingOrder, birth, skillEffectId);
  return view;
}

void DisplayLevel::RemoveView(const ICellChip* chip, bool immediately, ICellDestroyParam* param) {
  DisplayChipBase* view = ViewOf(chip);
  if (!view) return;
  // Taken off the board before Destroy, so whoever is called from there no longer finds it by its
  // chip. It is kept alive because its last animation may still run.
  leaving_.push_back(std::move(displayChipDic[chip]));
  displayChipDic.erase(chip);
  // These are plain pointers; one left behind would have Update call a freed view.
  std::erase(curDropList, view);
  view->Destroy(immediately, param);
}

void DisplayLevel::Spawn(Cell* cell, ICellChip* chip, std::optional<Position> birth, int32_t skillEffectId) {
  // Events for a cell of another board, or before the roots are found, are ignored.
  if (!chip || !root || cell->Container != chessBoard) return;
  // If the chip already has a view, AddView would overwrite and free it at once, while curDropList
  // might still point to it.
  RemoveView(chip, false, nullptr);
  DisplayChipBase* view = AddView(cell, chip, root, birth, skillEffectId);
  if (!view || !IsLit(*view)) return;
  // Checked again after the delay: the light may have changed, and the chip may have lost this
  // view or got another.
  auto light = [this, view] {
    if (IsLit(*view) && ViewOf(view->chip.get()) == view) view->AddBuff(LightBuffRes);
  };
  VlkGame::TimerMod::SetTimeout({view, light}, kLightDelay);
}

void DisplayLevel::OnCellChipDrop(const CellList& cells, const ChipList& chips, int32_t, int32_t,
                                  ICellFallingProcess* moveProgress) {
  for (ICellChip* chip : chips) {
    DisplayChipBase* view = ViewOf(chip);
    if (!view || cells.empty()) continue;
    // A chip that was on the board starts from the first cell of its path, a new one from its
    // birth position.
    view->Drop(chip->LastCell() ? cells[0]->Pos : view->GetBirthPos(), cells, moveProgress);
    // A chip may drop again before its last drop has ended; it must stand in the list once, or it
    // would be updated twice a frame.
    if (!std::ranges::count(curDropList, view)) curDropList.push_back(view);
  }
}

void DisplayLevel::OnCellChipDropEnd(Cell*, const ChipList& chips, int32_t endFrame) {
  for (ICellChip* chip : chips)
    if (DisplayChipBase* view = ViewOf(chip)) {
      view->DropEnd(endFrame);
      std::erase(curDropList, view);
    }
  // One sound for the whole group, not one for each chip.
  SkeletonView::PlaySound(kLandingSound);
}

void DisplayLevel::OnChipDamage(Cell*, ICellChip* chip, int32_t grade, ICellDestroyParam* param) {
  if (DisplayChipBase* view = ViewOf(chip)) view->OnDamage(grade, param);
}

void DisplayLevel::OnReshuffle(const CellList& cells) {
  if (!chessBoard) return;
  // Half the point of the last cell: on a board of 7 by 9 that is cell (6, 8).
  host::Vec3 center = SkeletonView::PointOf({chessBoard->Width() - 1, chessBoard->Height() - 1}, 2) / 2.0f;
  for (Cell* cell : cells)
    if (DisplayChipBase* view = cell->HasSwapChips() ? ViewOf(cell->SwapChip()) : nullptr) view->Reshuffle(center, cell->Pos);
  DisPlayEvents::OnReshuffle();
}

// Input and hints are on only while the logic waits for a move. OnLevelSetup has switched the
// input off until then.
void DisplayLevel::OnWaitStateEnter() {
  if (!GeneralInput::Inst()) return;
  GeneralInput::Inst()->Enable(true);
  ResumeShowTip();
}

void DisplayLevel::OnWaitStateExit() {
  if (!GeneralInput::Inst()) return;
  GeneralInput::Inst()->Enable(false);
  StopShowTip();
}

void DisplayLevel::RefreshRect() {
  rectDic.clear();
  if (!root || !chessBoard) return;
  auto onScreen = [&](const host::Vec3& point) {
    return host::RectTransform::WorldToScreen(VlkGame::FrameMgr::Inst().uiCamera, root->transform()->TransformPoint(point));
  };
  // Measured between two points one chip width apart, so it follows the scale of the root and the
  // camera.
  screenPointWidth = glm::distance(onScreen({0, 0, 0}), onScreen({SkeletonView::width, 0, 0}));
  for (const Cell* cell : chessBoard->Cells()) {  // also those whose next chips are still to come
    // The point is the middle of the chip, the rect wants its corner. With a middle of (300, 500)
    // and a width of 80 it runs from (260, 460) to (340, 540).
    host::Vec2 corner = onScreen(SkeletonView::PointOf(cell->Pos, 0)) - screenPointWidth / 2;
    rectDic.push_back({{corner.x, corner.y, screenPointWidth, screenPointWidth}, cell->Pos});
  }
}

// Finds nothing until RefreshRect has filled the list.
std::optional<Position> DisplayLevel::GetChipByScreenPoint(const host::Vec2& point) const {
  for (const auto& [rect, position] : rectDic)
    if (rect.Contains(point)) return position;
  return std::nullopt;
}

void DisplayLevel::SetOtherChipGray(bool gray, const ChipData* colorChip, const ChipData* bonusChip) {
  std::vector<DisplayChipBase*> views;  // whoever hears of a chip's new scale may end the board
  for (const auto& [chip, view] : displayChipDic) views.push_back(view.get());
  for (DisplayChipBase* view : views) {
    bool bonus = view->chip->ChipType() == CtBonus;
    // Bonus chips are held against the linked bonus chip, all others against the linked colour
    // chip. With a red chip linked and no bonus chip, green ones are dimmed while red and bonus
    // ones stay clear. Of the bonus chips only the linked one itself stays clear. Stones and
    // blocks are asked too, but the base's SetGray does nothing.
    const ChipData* linked = bonus ? bonusChip : colorChip;
    if (!gray || !linked) view->SetGray(false);
    else if (bonus ? view->chipData != linked : view->chip->Color() != linked->Color) view->SetGray(true);
  }
}

void DisplayLevel::OnDisplayChipScaleTypeChg(DisplayChipBase* view, DisplayChipScaleType type) {
  // chipData is there only while the chip's object is loaded, and a blocked cell has no
  // DisplayCell; in both cases nothing scales along.
  auto below = view->chipData ? displayCellDic.find(view->chipData->Pos) : displayCellDic.end();
  if (below != displayCellDic.end()) below->second->PlayTweenScale(type);
}

}  // namespace Assets::AOTAssembly::Game::Link
