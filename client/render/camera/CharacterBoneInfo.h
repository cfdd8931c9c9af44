#pragma once
// What the templates of figures carry.
#include <string>
#include <vector>

#include "host/objects/Transform.h"

enum class EStickBone : int32_t {
  Head,
  Chest,
  LeftHand,
  RightHand,
  LeftArm,
  RightArm,
  LeftLeg,
  RightLeg,
  LeftFoot,
  RightFoot,
  LeftHorm,
  RightHorm,
  LeftEye,
  RightEye,
  Tail,
  NbStickBone,
  Foot,
  FootBip,
  Damage01Ui,
  Head01Ui,
  Hit01Ui,
  DropPoint,
  Wing,
  ExtraHair,
  ExtraLeftShoulder,
  ExtraRightShoulder,
  ExtraLeftWaist,
  ExtraRightWaist,
  ExtraCentreBack,
  ExtraLeftBack,
  ExtraRightBack,
  ExtraCentreWaistBack,
  ExtraLeftWaistBack,
  ExtraRightWaistBack,
  FxWeaponL01,
  FxWeaponR01,
  MaxCount,
};

// Where things are fixed to a figure.
class CharacterBoneInfo : public host::Component {
  DESCRIBE(CharacterBoneInfo, host::Component)

 public:
  std::vector<Ref<host::Transform>> m_BoneArray;  // by EStickBone

  host::Transform* m_Transform() const { return transform(); }
  // None where it has no such bone.
  host::Transform* GetBone(int index) const;
  host::Transform* GetBone(EStickBone boneType) const { return GetBone(int(boneType)); }

  void Fields(host::FieldList& f) override { f("m_BoneArray", m_BoneArray); }
};

class BoneIndex : public host::Component {
  DESCRIBE(BoneIndex, host::Component)

 public:
  std::string mBoneIndex;

  void Fields(host::FieldList& f) override { f("mBoneIndex", mBoneIndex); }
};

// Sets "play" of its object's animator, some time after it is enabled.
class ArtPlayAnimator : public host::Component {
  DESCRIBE(ArtPlayAnimator, host::Component)

 public:
  float DelayTime = 0;

  void Fields(host::FieldList& f) override { f("DelayTime", DelayTime); }

 protected:
  void OnEnable() override { StartRoutine(PlayLater()); }
  void OnDisable() override {
    StopAllRoutines();
    SetPlay(false);
  }

 private:
  host::Routine PlayLater();
  void SetPlay(bool play);
};

namespace SlgGame {

// Figures far from the origin tremble. This takes its object out of its parent while they are skinned.
class SkinnedMeshJitterResolver : public host::Component {
  DESCRIBE(SkinnedMeshJitterResolver, host::Component)

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void BeforeSkinning();
  void AfterSkinning();

  struct Taken {
    Ref<host::Transform> at, parent;
    int place;  // among its siblings
  };
  static std::vector<Taken> taken_;
};

}  // namespace SlgGame
