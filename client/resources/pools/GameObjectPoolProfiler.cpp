/*
 * Turns the registered GameObjectPools into a text and, while showGUI is set, writes it anew at
 * each update into the text component of the same object.
 */
#include "resources/pools/GameObjectPoolProfiler.h"

#include "host/base/Format.h"
#include "host/canvas/Text.h"
#include "resources/pools/GameObjectPool.h"

namespace Dorrel {

REGISTER(GameObjectPoolProfilerGUI);

GameObjectPoolProfiler& GameObjectPoolProfiler::Instance() {
  static auto* instance = new GameObjectPoolProfiler;
  return *instance;
}

std::string GameObjectPoolProfiler::Report() const {
  int used = 0;
  std::string rows;
  for (const GameObjectPool* pool : ActivePools) {
    // Adds 1 for a pool that has ever had something out, even if all is back.
    used += pool->MaxActive() > 0;
    // The template may be gone before its pool.
    std::string name = pool->Prefab() ? pool->Prefab()->Name() : "";
    rows += Format("\n{0}   {1}/{2}   MaxActive{3}", name, pool->CountActive(), pool->CountCreate(), pool->MaxActive());
  }
  return Format("GameObjectPool:{0}used:{1}", ActivePools.size(), used) + rows;
}

void GameObjectPoolProfilerGUI::Update() {
  auto* text = GetComponent<host::Text>();
  if (!text) return;
  text->Enabled(showGUI);
  if (showGUI) text->text(GameObjectPoolProfiler::Instance().Report());
}

}  // namespace Dorrel
