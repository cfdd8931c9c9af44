#pragma once
// The board on the screen "UI-Link". It follows the logic's events and never changes the logic; start it before the level.
#include <tsl/ordered_map.h>

#include <set>
#include <unordered_set>

#include "puzzle/view/DisplayCell.h"
#include "puzzle/view/DisplayChipBase.h"

namespace Assets::AOTAssembly::Game::Link {

using PositionSet = std::unordered_set<Position>;

class DisplayLevel : public host::Tracked {
 public:
  static constexpr const char* LightBuffRes = "UIEffect_Line_icon_qiu_ceshi.prefab";
  static constexpr float showTipInterval = 5;

  void Start();
  // Every frame.
  void Update();
  void OnDestroy();
  // All views go at once.
  void Clear();

  // The view of the cell's first chip.
  DisplayChipBase* GetChip(Position position) const;
  // A new one of the right kind; none for chips that don't show.
  static std::unique_ptr<DisplayChipBase> GetDisplayChip(const ICellChip& chip);
  void DestroyChip(DisplayChipBase* view, ICellDestroyParam* param) { view->Destroy(false, param); }

  // Whenever the board has moved or grown on the screen.
  void RefreshRect();
  // None between two chips.
  std::optional<Position> GetChipByScreenPoint(const host::Vec2& point) const;
  // Dims what can't join a chain that holds these two; each may be none.
  void SetOtherChipGray(bool gray, const ChipData* colorChip = nullptr, const ChipData* bonusChip = nullptr);

  // The hint runs along a long chain after some idle seconds, again and again.
  void ResumeShowTip();
  void StopShowTip();
  void RefreshShowTip(bool stop);
  void ShowTip();
  void DisplayClearData();

  // Darkens all others; none ends the guide.
  void SetGuideChips(const PositionSet* positions);
  // The chips of these kinds of equipment take their colour, row by row from the top.
  void PlayChipOpenEffect(const std::set<int32_t>& types);
  // The last number counts: 1 red, 2 green, 3 orange, 4 blue, 5 purple.
  void BuffStateChangeByLight(const std::vector<int32_t>& list);

  int32_t CurrentLightBuff = 0;
  float screenPointWidth = 0;  // of what a finger can hit of a chip, in pixels
  std::vector<Position> longestPath;

 private:
  void Listen(bool listen);
  bool FindRoots();
  void FollowCanvas();
  void ClearViews();
  DisplayChipBase* ViewOf(const ICellChip* chip) const;
  DisplayChipBase* AddView(Cell* cell, ICellChip* chip, host::GameObject* parent, std::optional<Position> birth,
                           int32_t skillEffectId);
  void RemoveView(const ICellChip* chip, bool immediately, ICellDestroyParam* param);
  void Spawn(Cell* cell, ICellChip* chip, std::optional<Position> birth, int32_t skillEffectId);
  bool IsLit(const DisplayChipBase& view) const;
  void CancelTipTimers();
  void PlayTipAnimation();

  void OnLevelSetup(Level* level);
  void OnReshuffle(const CellList& cells);
  void OnCellChipSpawnFromBirthPoint(Cell* cell, Position birth, ICellChip* chip, ICellFallingProcess*) {
    Spawn(cell, chip, birth, 0);
  }
  void OnCellChipSpawn(Cell* cell, ICellChip* chip, int32_t skillEffectId) { Spawn(cell, chip, std::nullopt, skillEffectId); }
  void OnCellChipDrop(const CellList& cells, const ChipList& chips, int32_t, int32_t, ICellFallingProcess* moveProgress);
  void OnCellChipDropEnd(Cell*, const ChipList& chips, int32_t endFrame);
  void OnCellChipDestroy(Cell*, ICellChip* chip, ICellDestroyParam* param) { RemoveView(chip, false, param); }
  void OnChipDamage(Cell*, ICellChip* chip, int32_t grade, ICellDestroyParam* param);
  void OnBonusBombFire(Position, ICellChip* chip, const CellList&, bool) { RemoveView(chip, true, nullptr); }
  void OnWaitStateEnter();
  void OnWaitStateExit();
  void OnDisplayChipScaleTypeChg(DisplayChipBase* view, DisplayChipScaleType type);

  tsl::ordered_map<const ICellChip*, std::unique_ptr<DisplayChipBase>> displayChipDic;
  std::vector<std::unique_ptr<DisplayChipBase>> leaving_;  // their chips are gone, their last animations not
  std::unordered_map<Position, std::unique_ptr<DisplayCell>> displayCellDic;
  std::vector<DisplayChipBase*> curDropList;
  std::vector<std::pair<host::Rect, Position>> rectDic;
  Ref<ChessBoard> chessBoard;
  Ref<host::GameObject> root, rootBlock, cellRoot;
  Ref<host::Canvas> canvas_;  // the board's
  int32_t sortingOrder = 0;   // its order
  bool stopShowTip = false;
  size_t curTipsIndex = 0;
};

}  // namespace Assets::AOTAssembly::Game::Link
