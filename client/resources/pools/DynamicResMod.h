#pragma once
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/core/VlkModule.h"
#include "host/base/Action.h"
#include "host/objects/GameObject.h"

namespace SlgGame {

// Things that the game makes while it runs and many share: materials and the like by name, and pools of copies of objects
// that are no assets. It owns them all, but for copies that are out.
class DynamicResMod : public VlkGame::VlkModule {
 public:
  static DynamicResMod& Inst();

  void Start() override;
  void Dispose() override;
  void Clear(int mode) override;  // only for the next login

  // The first thing under a name stays; others remain with their owner.
  void AddRes(const std::string& name, host::Object* res);
  host::Object* GetRes(const std::string& name) const;  // none where there is none
  void RemoveRes(const std::string& name);              // destroys it
  void ClearAllRes();

  // The pool keeps up to `maxPoolCount` copies that nobody uses. It takes the template over.
  void InitGameObject(const std::string& name, host::GameObject* gameObject, int maxPoolCount);
  // Inactive; none for unknown names.
  host::GameObject* GetGameObject(const std::string& name);
  void ReleaseGameObject(const std::string& name, host::GameObject* inst);
  void ClearGameObject(const std::string& name);
  void ClearAllGameObjectPool();

 private:
  struct Pool {
    Ref<host::GameObject> model;
    std::vector<Ref<host::GameObject>> free;
    size_t room = 0;
  };
  static void Destroy(Pool& pool);

  std::unordered_map<std::string, Ref<host::Object>> _resDict;
  std::unordered_map<std::string, Pool> _gameObjectPoolCache;
  Ref<host::GameObject> _gameObjectRoot;
};

}  // namespace SlgGame
