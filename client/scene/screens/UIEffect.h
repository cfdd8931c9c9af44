#pragma once
#include <memory>

#include "host/base/Action.h"
#include "host/objects/ChildBorrower.h"
#include "host/objects/GameObject.h"

namespace host {
class Canvas;
class ParticleSystemRenderer;
}  // namespace host
namespace Velkin::Scenes {
class IEntity;
}

namespace VlkGame {

// A particle effect on a node of a screen, drawn just in front of the node's canvas. It comes by name as an entity of the
// scene, or from a template that the node names.
class UIEffect : public host::Component, public host::IChildBorrower {
  DESCRIBE(UIEffect, host::Component)

 public:
  static constexpr float designWidth = 1334, designHeight = 750, designScale = 1.778667f;

  int CustomOrder = 0;         // added to the canvas's
  Ref<host::Canvas> UICanvas;  // or the first above it
  Ref<host::GameObject> Prefab;
  float EffectDelay = 0;  // seconds before it loads or plays again
  std::string PrefabName;
  bool IsLoadFinish = false;
  bool IsAutoPlaying = true;   // plays whenever it is enabled
  bool Preload = true;         // loads when it is enabled, even so
  bool ManualPlaying = false;  // somebody asked for a play that hasn't begun: it is still to load
  bool PlayFinishHide = false;
  bool m_Maskable = true;  // see UIEffectMask; counts from the next load on
  Action<host::GameObject*> OnLoadFinish;
  Action<bool> OnPlayEnd;
  std::shared_ptr<Velkin::Scenes::IEntity> EffectEntity;
  float Duration = 0;    // of one play
  std::string NodePath;  // for the owner

  // Unless forced, a load of the same name that is under way goes on.
  void PlayEffect(bool isForceChange = false);
  void PlayNewEffect(const std::string& prefabeName);  // ".prefab" may be left out
  void PlayNewEffectForce(const std::string& prefabName);
  void LoadEffect(bool force, bool play);
  void RePlay();
  // False before it has loaded.
  bool Pause();
  bool Resume();
  void DisposeActor();  // one from a template stays

  host::GameObject* ActorGameObject() const { return m_ActorGameObject; }
  bool EffectVisible();
  void EffectVisible(bool visible);
  bool IsRealTime();  // it comes by name
  // Until the last of its particles and clips is over.
  static float GetDuration(const host::GameObject* go);
  static std::string FileOf(const std::string& name);  // with its ending

  // For the export of a template: the control class of its node, and the effect by name in place of the artist's copy.
  static std::string_view ExportClass() { return "VlkGame.GameEffect"; }
  void PostProcess();
  void Fields(host::FieldList& f) override;

 protected:
  void Awake() override { FindCanvas(); }
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroyed() override;
  void OnCopied(const host::Copies& copies) override;
  void OnChildrenDoomed() override { DisposeActor(); }

 private:
  // How a renderer came: it may serve another effect next.
  struct Raised {
    Ref<host::ParticleSystemRenderer> renderer;
    int order;
    bool insideMask;
  };

  host::Routine LoadLater(bool play);
  host::Routine PlayLater();
  void Load(bool play);
  void FindCanvas();
  void OnEntityLoaded();
  void OnLeaveScene();
  void RefreshOrderAndScale();
  void Restart();
  void OnTimeUp();
  void CancelEnd();

  Ref<host::GameObject> m_ActorGameObject;
  std::vector<Raised> m_CacheOrder;
  bool m_Delaying = false;  // waits EffectDelay before it loads, or before it plays again
};

}  // namespace VlkGame
