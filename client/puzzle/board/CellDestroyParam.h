#pragma once
#include "puzzle/geometry/Position.h"

namespace Assets::AOTAssembly::Game::Link {

enum class eCellDestroyType : int32_t {
  None,
  Matching,
  MatchingCascade,
  MatchingSpread,
  DestroyByKite,
  DestroyByKiteFly,
  DestroyByBomb,
  DestroyByHRocket,
  DestroyByVRocket,
  DestroyByRainbow,
  DestroyByBonusSpread,
  SpawnBonus,
  DevoteToSpawnBonus,
  ReplaceByRainbow,
  ReplaceByBooster,
  CombineToBonus,
  TriggerBonus,
  Settlement,
  Slient,
  Collect,
  DestroyByHammer,
  DestroyByFrontBooster,
  Other,
  DestroyByNotCollect,
};

// Why and how a chip is destroyed. One record goes along with all that the blow sets off.
class ICellDestroyParam {
 public:
  virtual ~ICellDestroyParam() = default;
  virtual int32_t LockFrame() const = 0;
  virtual eCellDestroyType DestroyType() const = 0;
  virtual void DestroyType(eCellDestroyType type) = 0;
  virtual Position BonusPos() const = 0;
  // -1 goes on through the layers of the cell; anything above takes one layer.
  virtual int32_t DestroyEndLayer() const = 0;
  virtual bool Collect() const = 0;
  virtual bool CellDestroyProtect() const = 0;
  virtual void CellDestroyProtect(bool protect) = 0;
  // Whether chips that are fresh or were just hit are spared.
  virtual bool ChipDestroyProtect() const = 0;
  virtual void ChipDestroyProtect(bool protect) = 0;
  // Set by a stone that the blow has broken.
  virtual bool IsDesotryDamage() const = 0;
  virtual void IsDesotryDamage(bool destroying) = 0;
};

class CellDestroyParam : public ICellDestroyParam {
 public:
  explicit CellDestroyParam(eCellDestroyType type);
  CellDestroyParam(eCellDestroyType type, bool collect) : CellDestroyParam(type, 0, {}, -1, collect) {}
  CellDestroyParam(eCellDestroyType type, int32_t lockFrame, Position pos = {}, int32_t destroyEndLayer = -1, bool collect = true)
      : _dt(type), _lockFrame(lockFrame), _bonusPos(pos), _destroyEndLayer(destroyEndLayer), _collect(collect) {}

  int32_t LockFrame() const override { return _lockFrame; }
  eCellDestroyType DestroyType() const override { return _dt; }
  void DestroyType(eCellDestroyType type) override { _dt = type; }
  Position BonusPos() const override { return _bonusPos; }
  int32_t DestroyEndLayer() const override { return _destroyEndLayer; }
  bool Collect() const override { return _collect; }
  bool CellDestroyProtect() const override { return _cellDestroyProtect; }
  void CellDestroyProtect(bool protect) override { _cellDestroyProtect = protect; }
  bool ChipDestroyProtect() const override { return _chipDestroyProtect; }
  void ChipDestroyProtect(bool protect) override { _chipDestroyProtect = protect; }
  bool IsDesotryDamage() const override { return _isDesotryDamage; }
  void IsDesotryDamage(bool destroying) override { _isDesotryDamage = destroying; }

  // The row of the card skill that does it; 0 for none.
  int32_t SkillEffectId() const { return _skillEffectId; }
  void SkillEffectId(int32_t id) { _skillEffectId = id; }

 private:
  bool _isDesotryDamage = false;
  eCellDestroyType _dt;
  int32_t _lockFrame, _skillEffectId = 0;
  Position _bonusPos;
  int32_t _destroyEndLayer;
  bool _collect, _cellDestroyProtect = true, _chipDestroyProtect = true;
};

}  // namespace Assets::AOTAssembly::Game::Link
