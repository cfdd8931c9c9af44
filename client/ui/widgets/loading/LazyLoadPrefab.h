#pragma once
#include "host/objects/GameObject.h"
#include "ui/widgets/loading/LazyWidget.h"

namespace VkGUI {

// Loads a template by name once it is enabled, and shows an instance of it as its child.
class LazyLoadPrefab : public host::Component, public LazyWidget {
  DESCRIBE(LazyLoadPrefab, host::Component)

 public:
  LazyLoadPrefab();

  Velkin::Resources::LoadPriority LoadPriority;
  bool ForceLoadRes = false;  // also while it is disabled
  Action<> OnLoadRes;         // the instance stands

  const std::string& PrefabName() const { return prefab_.name; }
  void PrefabName(const std::string& name);
  host::GameObject* PrefabInstance() const { return instance_; }

  void LoadPrefab();
  void CheckResource() override;
  bool IsLoaded() const { return !prefab_.loading; }
  void StopLoading();
  void ReleasePrefab();
  void OnGetPrefab(const std::string& name, host::Object* asset);
  void Fields(host::FieldList& f) override;

 protected:
  void Awake() override { LoadPrefab(); }
  void OnEnable() override {
    Join();
    OnSceneLoaded();
  }
  void OnDisable() override { Leave(); }
  void OnDestroyed() override;
  void OnSceneLoaded() override {
    prefab_.Renew();
    CheckResource();
  }

 private:
  LazyLoadInfo<host::GameObject> prefab_;
  Ref<host::GameObject> instance_;
};

}  // namespace VkGUI
