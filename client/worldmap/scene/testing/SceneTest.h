/*
 * Gives tests a loaded scene, layers of their own and contents that record their calls. A Probe
 * writes its name and a word into the shared text at each event, then runs the step that the test
 * has set for that word. Tests add layers and probes, move the camera with LookAt, and compare the
 * text with what they expect.
 */
#pragma once
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/scene/events/IContentEventInterface.h"
#include "worldmap/scene/layers/LayerSystem.h"
#include "worldmap/scene/nodes/NodeHelper.h"
#include "worldmap/view/camera/CameraControlComponent.h"
#include "worldmap/view/testing/ViewTest.h"

namespace Velkin::BigSceneFx {

// A loaded map whose camera looks at kStart and sees 25 around it, and contents that say in `heard` what is done to them.
class SceneTest : public ViewTest {
 protected:
  struct Probe : Content, SlgGame::IContentEventInterface {
    Probe(std::string name, std::string& heard) : heard(heard) {
      Name(std::move(name));
      _eventInterface = this;
      Flag = 1;
    }
    void OnInit() override {
      Content::OnInit();
      Enter(eViewContentState::Inited, "init");
    }
    void OnShow() override {
      Content::OnShow();
      Enter(eViewContentState::Showing, "show");
    }
    void OnHide() override {
      Content::OnHide();
      Enter(eViewContentState::Hide, "hide");
    }
    void OnRelease() override {
      Content::OnRelease();
      Enter(eViewContentState::Released, "release");
    }
    void OnUpdate() override { Say("update"); }
    // Noted and no more, since the fixture owns its probes.
    void Free() override { Say("free"); }
    Vec3 GetPosition() const override { return position; }
    void OnNearTarget(int32_t, int64_t id, bool isNear) override { Say(Format(isNear ? "near{0}" : "far{0}", id)); }
    void OnBeingWatched(int32_t, int64_t id, bool isNear) override { Say(Format(isNear ? "watched{0}" : "left{0}", id)); }
    void OnCenteralRaycastHitChanged(bool hit) override { Say(hit ? "hit" : "missed"); }

    void Enter(eViewContentState state, const char* word) {
      // The state is set before the word is said, so a step that runs on the word finds the new
      // state.
      ViewState(state);
      Say(word);
    }
    void Say(const std::string& word) {
      heard += _name + "." + word + " ";
      // Taken out of the map before it runs, so a step may set another for the same word.
      if (auto step = then.extract(word)) step.mapped()();
    }
    std::string& heard;
    Vec3 position = kStart;
    std::map<std::string, std::function<void()>> then;  // each once, after that word
  };

  using ViewTest::ViewTest;
  // This body runs before the members are destroyed, so the probes still exist while the map that
  // refers to them is unloaded.
  ~SceneTest() override { map->UnloadBigScene(); }

  Layer* AddLayer(const std::string& name, LayerProfiles::LayerInfo info = {}) {
    info.name = name;
    // Set for every layer whatever the given info says, as is the name; the rest of the info is
    // kept.
    info.needCreateContentQueue = true;
    LayerProfiles::Inst->ConfigList.push_back(info);
    Layer* layer = layers.CreateLayer(name, std::make_unique<CommonLayerHandler>());
    layer->Init({.scene = &scene});
    return layer;
  }
  Probe& AddProbe(const std::string& name, Layer* layer = nullptr, int64_t key = Content::kNoKey) {
    Probe& probe = probes_.emplace_back(name, heard);
    if (layer) layer->AddContent(&probe, key);
    return probe;
  }
  // Until the layers have heard of it and acted.
  void LookAt(const Vec3& position, float distance = 50) {
    Control().ResetPos(position, distance);
    Frames(2);
    Cull();
  }
  void Cull() {
    Frames();
    scene.ForceCullingNextFrame(true);
    Frames(2);
  }

  Scene& scene = *map->Active;
  LayerSystem& layers = LayerSystem::Inst();

 private:
  // A deque, because adding at its end leaves the earlier probes where they are, and layers and
  // tests hold their addresses.
  std::deque<Probe> probes_;
};

}  // namespace Velkin::BigSceneFx
