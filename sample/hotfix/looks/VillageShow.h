#pragma once
#include <vector>

#include "host/objects/GameObject.h"
#include "sample/hotfix/showcase/Showcase.h"

namespace SlgGame::Hotfix {

// A show-case that makes things from templates; they go when it closes.
class LooksShow : public Showcase {
 public:
  void Close() override;

 protected:
  host::GameObject* Make(const std::string& name);
  host::GameObject* MakeScreen(const std::string& name);

 private:
  std::vector<std::pair<std::string, Ref<host::GameObject>>> made_;
};

// One that plays at the hall by the pond.
class VillageShow : public LooksShow {
 public:
  void Open() override;
  void Close() override;

 protected:
  host::GameObject* Part(const char* path) const { return village_->transform()->Find(path)->gameObject(); }
  bool Toggle(const char* path) const;  // true: it is on now
  static void EndRoleLight();           // it would stay after its object, until there is another

 private:
  Ref<host::GameObject> village_;
};

}  // namespace SlgGame::Hotfix
