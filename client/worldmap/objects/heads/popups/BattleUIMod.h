#pragma once
// The numbers that pop up over a battle. Each waits for its turn, shows for a while and goes back to its pool.
#include <any>
#include <deque>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/core/VlkModule.h"
#include "host/base/Math.h"
#include "worldmap/objects/heads/EHeadUIType.h"
#include "worldmap/objects/heads/popups/BattleUIParam.h"

namespace SlgGame {

class GameSceneUIBase;
class ObjectDataBase;

struct BattleUIStruct {
  std::shared_ptr<GameSceneUIBase> UI;  // once it shows
  int64_t ObjId = 0;                    // whom it tells of, where that is known
  EHeadUIType Type = EHeadUIType::Null;
  host::Vec3 Pos{0};
  std::string Value;
  std::any Param;
  int Frequency = 0;
  float ShowTime = 0;  // seconds until it shows; negative from then on
  float HideTime = 0;  // seconds that it stays
  eUI3DType OverrideEUI3DType = eUI3DType::Dynamic;

  void Clear();  // a BattleUIParam goes back to the module
};

class BattleUIMod : public VlkGame::VlkModule {
 public:
  static BattleUIMod& Inst();

  std::vector<BattleUIStruct*> UIList;  // waiting and showing

  // `frequency` is the hit's place in its burst: hits come half a second apart, on four heights. False for a type that
  // isn't a number of this module. A BattleUIParam* among the parameters is the module's from then on.
  bool PopUp3DHead(ObjectDataBase* mapObj, EHeadUIType type, const host::Vec3& pos, std::string_view value, int frequency,
                   float delayTime = 0, std::any expandParam = {}, float hideTime = 3);
  bool PopUp3DHead(eUI3DType ui3dType, EHeadUIType type, const host::Vec3& pos, std::string_view value, int frequency,
                   float delayTime, float space, std::any expandParam = {});

  BattleUIParam* AllocBattleUIParam() { return params_.Take(); }
  void FreeBattleUIParam(BattleUIParam* param);
  BattleUIStruct* AllocBattleUI() { return entries_.Take(); }
  void FreeBattleUI(BattleUIStruct* entry);
  void ShowUI(BattleUIStruct* entry);
  void HideUI(BattleUIStruct* entry);
  void HideAllUI();
  // Those of the objects from `first` up to `end` that don't show yet.
  void DropWaiting(int64_t first, int64_t end);

  void Start() override { _isDisposed = false; }
  void Update() override;
  void Dispose() override {
    _isDisposed = true;
    HideAllUI();
  }
  void Clear(int mode) override;  // those of another world
  bool NeedUpdate() const override { return true; }

 protected:
  bool EnableInCurrentState() const override;

 private:
  template <class T>
  struct Pool {
    std::deque<T> all;
    std::vector<T*> free;
    T* Take() {
      if (free.empty()) return &all.emplace_back();
      T* one = free.back();
      free.pop_back();
      return one;
    }
  };

  BattleUIStruct& Queue(EHeadUIType type, const host::Vec3& pos, std::string_view value, int frequency, float delayTime,
                        float space, std::any expandParam);

  Pool<BattleUIStruct> entries_;
  Pool<BattleUIParam> params_;
  bool _isDisposed = false;
};

}  // namespace SlgGame
