#pragma once
// What shows of a model depends on how far the map's camera is: its view level, from 1 (near) on.
#include <array>
#include <vector>

#include "host/draw/Renderer.h"
#include "host/objects/GameObject.h"

// Hears of the level while it is enabled.
class ViewLodSwitch : public host::Component {
  DESCRIBE(ViewLodSwitch, host::Component)

 protected:
  virtual void Refresh(int level) = 0;

  void Start() override;
  void OnEnable() override;
  void OnDestroy() override;

 private:
  void OnViewLodChanged(int32_t level);
};

// Each object shows from the first to the last level that lists it.
class CSViewLod : public ViewLodSwitch {
  DESCRIBE(CSViewLod, ViewLodSwitch)

 public:
  using Objects = std::vector<Ref<host::GameObject>>;
  struct GameObjectItem {
    Ref<host::GameObject> go;
    int minViewLod = INT32_MAX, maxViewLod = INT32_MIN;
  };

  Objects ViewLod1, ViewLod2, ViewLod3, ViewLod4, ViewLod5, ViewLod6;  // each counts up to its first gap

  void Fields(host::FieldList& f) override;

 protected:
  void Awake() override;
  void Refresh(int level) override;

 private:
  std::vector<GameObjectItem> objectList;
};

// The same for renderers.
class CSMapEffectCtrl : public ViewLodSwitch {
  DESCRIBE(CSMapEffectCtrl, ViewLodSwitch)

 public:
  struct RendererItem {
    Ref<host::Renderer> Renderer;
    int MinViewLod = 0, MaxViewLod = 0;

    void Fields(host::FieldList& f) {
      f("Renderer", Renderer);
      f("MinViewLod", MinViewLod);
      f("MaxViewLod", MaxViewLod);
    }
  };

  std::vector<RendererItem> ItemList;

  void Fields(host::FieldList& f) override { f("ItemList", ItemList); }

 protected:
  void Refresh(int level) override;
};

// One set of objects up to a distance, another beyond it.
class CSViewLodSimple : public ViewLodSwitch {
  DESCRIBE(CSViewLodSimple, ViewLodSwitch)

 public:
  CSViewLod::Objects Near, Far;
  int SwitchViewDist = 25;  // 0 goes by the level instead
  int SwitchLODLevel = 2;

  void Fields(host::FieldList& f) override;

 protected:
  void Start() override;
  void OnEnable() override;
  void OnDestroy() override;
  void Refresh(int level) override;

 private:
  void Watch();
  void OnCrossed(int beyond, float threshold, bool first) { Apply(!beyond); }
  void Apply(bool nearVisible);

  int watched_ = 0, round_ = 0;
};
