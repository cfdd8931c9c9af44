#pragma once
// One animated thing: it loads a skeleton by name and hangs it below itself. A skin, an order and a play that are asked
// for meanwhile are kept for its arrival. The "UI" calls are for skeletons on a canvas, the others for those in a scene.
#include <optional>
#include <span>
#include <tuple>

#include "host/draw/PropertyBlock.h"
#include "host/skeleton/SkeletonGraphic.h"
#include "host/skeleton/SkeletonRenderer.h"

namespace Chess::Common {

enum class ESpineType : int32_t {
  Unknown,
  Chip,
  Color,
  Bonus,
  Block,
  Cell,
  Edge,
  Wall,
  Arrow,
  FoamSet,
  RedCarpetSet,
  Jelly,
  JellySet,
  Mail,
  Monster,
  Other,
};

struct SpinePlayAniData {
  std::string m_Name;
  bool m_Loop = false;
};

class SpineInstance : public host::Component {
  DESCRIBE_AS("Chess.Common.SpineInstance", SpineInstance, host::Component)

 public:
  using SpineLoadedComplete = Func<void, SpineInstance*>;
  using Entry = host::SkeletonPlayer::Entry;
  using Completed = Func<void, host::SkeletonEntry*>;
  using Animation = host::SkeletonAnimation;

  // In place of the one that it has.
  void LoadRes(const std::string& key, int32_t layer, int32_t sortingLayerId);
  // At once where the skeleton is there; never where its load fails.
  bool AddLoadedCallBack(SpineLoadedComplete callBack);
  bool LoadsuccessCallBack();
  bool loadFailed() const { return m_Failed; }
  bool empty() const { return m_Failed; }
  // With `recycleObj` the skeleton goes back to the cache.
  void Clear(bool recycleObj);
  // Back to the manager after so many seconds of game time; `unFollow` takes it off its parent now.
  void SetAutoRemove(float durtion, bool unFollow);

  // But for the one by name: asked for while it loads, the first animation will loop, whatever was asked.
  void Play(bool p_isloop) { Play(0, p_isloop); }
  void Play(int32_t p_index, bool p_isloop) { Play(0, AnimationAt(p_index), p_isloop); }
  void Play(std::string_view p_name, bool p_isloop, Completed callBack = nullptr);
  void Play(int32_t track, const Animation* animation, bool p_isloop, Completed callBack = nullptr);
  void PlayAnim(const std::string& ani_name, bool loop);
  void DelyPlay(int32_t track, const Animation* animation, float p_delay, bool p_isloop);
  void DelyPlay(int32_t track, std::string_view name, float p_delay, bool p_isloop) {
    DelyPlay(track, GetAnimationByName(name), p_delay, p_isloop);
  }
  void Stop();
  void ClearAnimationSetupPose();

  // Without a skeleton, or without that animation, `callBack` is called at once with none. Ask for UIGraphic first.
  Entry PlayUIAnimation(std::string_view p_anima, bool p_isloop, Completed callBack = nullptr, bool clearTracks = false);
  void StopUIAnimation();
  void ResetUIAnimation();

  std::string_view GetCurrentAniName() const;
  const Animation* GetAnimationByName(std::string_view p_name) const;
  float Duration(int32_t p_index) const;
  float Duration(std::string_view name) const;
  // What Duration and IsEnd go by from now on.
  void SetDuration(bool loop, float duration) {
    m_Duration = duration;
    m_UseLogicDuration = true;
    m_IsLoop = loop;
  }
  float StartTime() {
    if (m_Current) m_StartTime = m_Current->AnimationStart();
    return m_StartTime;
  }
  bool IsPlayingAnimation() const { return m_Current && m_Current->TimeScale > 0; }
  bool IsEnd() const;
  float TimeScale() const { return AnimaState() ? AnimaState()->TimeScale : 1; }
  void TimeScale(float scale);

  bool SetSkin(const std::string& skin_name, bool isUI = false);
  std::string_view GetCurrentSkinName() const;
  int32_t SetOrder(int32_t sortorder);
  void SetColor(float r, float g, float b, float a);
  // Paints it over in a colour, from 0 to 1.
  void SetEffect(float r, float g, float b, float a, float phase);
  host::Color GetPropColor(host::PropertyId name) const { return m_prop.GetColor(name); }
  float GetPropFill(host::PropertyId name) const { return m_prop.GetFloat(name); }
  host::Color GetOriginalPropColor(host::PropertyId name) const { return m_originalProp.GetColor(name); }
  float GetOriginalPropFill(host::PropertyId name) const { return m_originalProp.GetFloat(name); }
  // The renderer, the values as they are, and as they came.
  std::tuple<host::Renderer*, host::PropertyBlock*, host::PropertyBlock*> GetPropery();
  // Of the skeleton's children.
  void SetClipRect(float x, float y, float z, float w);
  bool ResetClipRect();

  void SetParent(host::Transform* p_root);
  void SetPostion(float x, float y, float z);
  void SetLocalPostion(float x, float y, float z);
  void SetScale(float s) { SetScale(s, s, s); }
  void SetScale(float x, float y, float z);
  void SetRotation(float x, float y, float z, float w);
  host::Transform* GetTransform() const { return transform(); }
  void LookAtTarget(float x, float y, float z, bool onlyParent);
  void SetTarget(float x, float y, float z) {}
  void layer(int32_t layer);

  ESpineType spineType() const { return mSpineType; }
  void spineType(ESpineType type) { mSpineType = type; }
  const Entry& Current() const { return m_Current; }
  host::SkeletonRenderer* MainSpineAnima() const { return m_MainSpineAnima; }
  host::GameObject* SpineObj() const { return m_SpineObj; }
  host::GameObject* root() const { return gameObject(); }
  host::Transform* rootTran() const { return transform(); }
  host::SkeletonPlayer* AnimaState() const { return m_MainSpineAnima ? &m_MainSpineAnima->Player() : nullptr; }
  host::SkeletonData* AnimaData() const { return m_MainSpineAnima ? m_MainSpineAnima->Data() : nullptr; }
  std::span<const Animation> SpineAnimations() const;
  host::SkeletonGraphic* UIGraphic();
  void UIGraphic(host::SkeletonGraphic* graphic) { graphic_ = graphic; }

  Action<SpineInstance*> OnSpineLoadedComplete;  // emptied when it is called
  int32_t Id = 0;

 protected:
  // It is enabled only while it waits for its removal: a board has dozens.
  unsigned Passes() const override { return host::kUpdate; }
  void Update() override;
  void OnCopied(const host::Copies& copies) override;
  void OnDestroyed() override {
    Component::OnDestroyed();
    Clear(true);
  }

 private:
  static constexpr float m_Default_Duration = 5;

  bool OnSpineLoaded(host::GameObject* gObj);
  void GiveBack(bool recycleObj);
  void CleanForNextUser();
  const Animation* AnimationAt(int32_t index) const;
  std::vector<host::Renderer*> ChildRenderers() const;

  std::string m_SpineKey, skinNameOverLoading;
  int32_t m_Layer = 0, m_Sorting_Layer_Id = 0, sortOrderOverLoading = -1;
  bool m_AutoRemove = false, m_Failed = false, m_Playing = false, m_UseLogicDuration = false, m_IsLoop = false;
  double m_RemoveTime = 0;
  float m_Duration = 0, m_StartTime = 0;
  ESpineType mSpineType = ESpineType::Unknown;
  Entry m_Current;
  std::optional<SpinePlayAniData> m_CatchAniData;
  Ref<host::GameObject> m_SpineObj;
  Ref<host::SkeletonRenderer> m_MainSpineAnima;
  Ref<host::SkeletonGraphic> graphic_;
  Ref<host::Renderer> m_renderer;
  host::PropertyBlock m_prop, m_originalProp;
  Ref<host::Material> sharedMaterial;
  std::vector<Ref<host::Material>> clipped_;  // copies of the children's, made for a clip rectangle
  // As the skeleton came.
  struct {
    std::string skin, animation;
    bool loop = false;
    int sortingLayer = 0, sortingOrder = 0;
  } own_;
};

}  // namespace Chess::Common
