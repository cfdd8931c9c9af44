#pragma once
#include "ui/widgets/tween/UITweener.h"

namespace host {
class Animation;
class AnimationClip;
}  // namespace host

struct UIAniRunInfo {
  Ref<host::Animation> AnimationCom;
  std::string AnimationClipName;
  float Time = 0;  // seconds that the screen waits for it
  void Fields(host::FieldList& f);
};

// Plays the animations of a screen that comes or goes.
class UIAnimationControlRunTime : public host::Component {
  DESCRIBE(UIAnimationControlRunTime, host::Component)

 public:
  std::vector<UIAniRunInfo> ShowPlayList, HidePlayList;

  // For OnShow or OnHide. How many seconds they take.
  float OnEnterStyle(VkGUI::UITweener::Style style);
  void Fields(host::FieldList& f) override {
    f("ShowPlayList", ShowPlayList);
    f("HidePlayList", HidePlayList);
  }
};

struct UIAniSerializeInfo {
  VkGUI::UITweener::Style Style = VkGUI::UITweener::Style::Once;
  Ref<host::AnimationClip> AnimationClip;
  void Fields(host::FieldList& f);
};

// The same as the artist keeps it. It plays nothing.
class UIAnimationControlEditor : public host::Component {
  DESCRIBE(UIAnimationControlEditor, host::Component)

 public:
  std::vector<UIAniSerializeInfo> SerializeInfoList;
  void Fields(host::FieldList& f) override { f("SerializeInfoList", SerializeInfoList); }
};
