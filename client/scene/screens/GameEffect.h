/*
 * Lets owners of a screen control drive the effect on its node. Nearly all members pass straight
 * through Effect(), which looks the component up once and keeps it, so they throw where the node
 * has none. State such as the name and the flags lives in the UIEffect, not here.
 */
#pragma once
#include "scene/screens/UIEffect.h"
#include "ui/framework/GameUIComponent.h"

namespace VlkGame {

// The control of a node with a UIEffect.
class GameEffect : public GameUIComponent {
 public:
  using LoadAction = Func<void, GameObject*>;

  bool EffectVisible() const { return Effect().EffectVisible(); }
  void EffectVisible(bool visible) { Effect().EffectVisible(visible); }
  bool IsLoadFinish() const { return Effect().IsLoadFinish; }
  // Sets the flag alone. After false, the next PlayEffect loads instead of replaying.
  void IsLoadFinish(bool finished) { Effect().IsLoadFinish = finished; }
  bool IsAutoPlay() const { return Effect().IsAutoPlaying; }
  void IsAutoPlay(bool plays) { Effect().IsAutoPlaying = plays; }
  bool Preload() const { return Effect().Preload; }
  void Preload(bool loads) { Effect().Preload = loads; }
  bool PlayFinishHide() const { return Effect().PlayFinishHide; }
  void PlayFinishHide(bool hides) { Effect().PlayFinishHide = hides; }
  bool Maskable() const { return Effect().m_Maskable; }
  void Maskable(bool maskable) { Effect().m_Maskable = maskable; }
  Action<bool>& OnPlayEnd() const { return Effect().OnPlayEnd; }
  // Replaces the listeners there; to add one, use the reference from the getter.
  void OnPlayEnd(Action<bool> action) { Effect().OnPlayEnd = std::move(action); }
  const std::string& PrefabName() const { return Effect().PrefabName; }
  // Another name loads, but only while the control shows. The same one tells of a finished load once more.
  void PrefabName(const std::string& name);

  void PlayEffect() { Effect().PlayEffect(false); }
  // A template set on the effect stays, and still goes before the name where there is a canvas.
  // The forced variant drops it.
  void PlayNewEffect(const std::string& prefabName) { Effect().PlayNewEffect(prefabName); }
  void PlayNewEffectForce(const std::string& prefabName) { Effect().PlayNewEffectForce(prefabName); }
  void RePlay() { Effect().RePlay(); }
  bool Pause() { return Effect().Pause(); }
  bool Resume() { return Effect().Resume(); }
  void DisposeActor() { Effect().DisposeActor(); }
  // Drops the other listeners, unlike AddLoadFinish.
  void SetLoadFinish(const LoadAction& action) { Effect().OnLoadFinish = action; }
  void AddLoadFinish(const LoadAction& action) { Effect().OnLoadFinish += action; }
  void RemoveLoadFinish(const LoadAction& action) { Effect().OnLoadFinish -= action; }

 private:
  UIEffect& Effect() const;  // throws where the node has none
  mutable Ref<UIEffect> m_UIEffect;
};

}  // namespace VlkGame
