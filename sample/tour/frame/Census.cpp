#include "sample/tour/frame/Census.h"

#include <filesystem>
#include <fstream>

#include "engine/core/CountDownMod.h"
#include "engine/core/TimerMod.h"
#include "engine/core/VlkRoot.h"
#include "game/TimerModPasueBack.h"
#include "host/base/Format.h"
#include "host/device/MemoryUse.h"
#include "host/device/Preferences.h"
#include "host/entities/World.h"
#include "host/objects/GameObject.h"
#include "host/objects/LivingObjects.h"
#include "host/objects/Scene.h"
#include "resources/DebugReport.h"
#include "resources/manager/StandardResourceManager.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/scene/nodes/NodeWorldySystem.h"

// The sanitizers have a heap of their own.
extern "C" [[gnu::weak]] size_t __sanitizer_get_current_allocated_bytes();

namespace fs = std::filesystem;

namespace sample {
namespace {

using Counts = std::map<std::string, int64_t>;

// What is made when it is first needed and then kept for the whole run, with as many as there may be.
int64_t MostKept(Census::Kind kind, const std::string& where) {
  using enum Census::Kind;
  static const std::map<std::pair<Census::Kind, std::string>, int64_t> kept = {
      {{SceneObjects, "default_light"}, 3},
      {{SceneObjects, "AnimatorPlayCall"}, 3},
      {{SceneObjects, "ResourcePoolRoot"}, 6},  // roots with nothing under them
      {{SceneObjects, "ECSGameObject"}, 2},
      {{SceneObjects, "AstarDebugRoot"}, 2},
      {{SceneObjects, "DebugAreaRoot"}, 2},
      {{SceneObjects, "Battle"}, 16},             // the pool of anchors
      {{SceneObjects, "WindowSDKWebView"}, 4},    // an answer that comes after its screen makes it anew
      {{Assets, "Material sprite"}, 3},           // the gizmos
      {{Assets, "Material text"}, 1},             // the debug windows
      {{Assets, "Mesh "}, 100},                   // the shapes and batches of the entity world
      {{Assets, "RenderTexture temporary"}, 40},  // the pool of targets
      {{Assets, "parts of templates"}, 100},      // of the built-in bundle, which stays open
      {{Entities, "NodeWorld"}, 1366},            // the map's tree of cells
      {{Listeners, "ECS::DestroyEntity"}, 1},
      {{Listeners, "GameCriVideo::OnPlayCriSoundFile"}, 1},
      {{Listeners, "Story::OnDialogueEnd"}, 1},
      {{Listeners, "Story::OnQTEBtnClick"}, 1},
      {{Listeners, "Story::OnResumeTimeline"}, 1},
      {{Threads, "media"}, 1},  // which reads pictures and sounds from the web
      {{Files, "socket"}, 2},   // that the web's thread keeps for the next request
      {{Files, "local.db.bytes-shm"}, 1},
      {{Files, "local.db.bytes-wal"}, 1}};
  const auto found = kept.find({kind, where});
  return found != kept.end() ? found->second : 0;
}

// Objects and their components, by their root.
Counts CountScenes() {
  Counts counts;
  auto scenes = host::Scene::All();
  if (std::ranges::count(scenes, host::Scene::Kept()) == 0) scenes.push_back(host::Scene::Kept());
  for (host::Scene* scene : scenes)
    for (host::Transform* root : scene->Roots())
      counts[root->Name()] += std::ssize(root->gameObject()->GetComponentsInChildren<host::Transform>(true)) +
                              std::ssize(root->gameObject()->GetComponentsInChildren<host::Component>(true));
  return counts;
}

// All else: textures, meshes and the like, and templates.
Counts CountAssets() {
  Counts counts;
  for (host::Object* thing : host::LivingObjects::All())
    if (!dynamic_cast<host::Component*>(thing) && !dynamic_cast<host::GameObject*>(thing))
      ++counts[thing->GetType().Name() + " " + thing->Name()];
  return counts;
}

Counts CountEntities() {
  Counts counts;
  for (auto* world : {host::entities::World::Default(), Velkin::BigSceneFx::NodeWorldySystem::Inst().World()})
    if (world) counts[world->Name()] = world->Entities().Count();
  return counts;
}

Counts CountHandles() {
  Counts counts;
  const auto& resources = *Velkin::Vlk::Root()->GetComponent<Velkin::Resources::Standard::StandardResourceManager>();
  for (const auto& package : resources.GetDebugReport().PackageDatas)
    for (const auto& asset : package.ProviderInfos) counts[asset.AssetPath] = asset.RefCount;
  counts["providers"] = std::ssize(resources.AssetProviders());
  return counts;
}

Counts CountThreads() {
  Counts counts;
  for (auto& thread : fs::directory_iterator("/proc/self/task"))
    if (std::string name; std::getline(std::ifstream(thread.path() / "comm"), name)) ++counts[name];
  // Pools have as many threads as the load has called for, up to their limit: ours, and the graphics driver's ("tour:disk$0").
  std::erase_if(counts, [](const auto& one) {
    return one.first == "assets" || one.first == "jobs" || one.first.find(':') != std::string::npos;
  });
  return counts;
}

Counts CountFiles() {
  Counts counts;
  std::error_code gone;
  for (auto& file : fs::directory_iterator("/proc/self/fd")) {
    const std::string name = fs::read_symlink(file.path(), gone).filename();
    ++counts[name.substr(0, name.find(":["))];
  }
  return counts;
}

}  // namespace

const char* Census::NameOf(Kind kind) {
  constexpr const char* kNames[kKinds] = {"scene objects", "assets",  "map objects", "entities",       "asset handles", "timers",
                                          "listeners",     "threads", "open files",  "KB of graphics", "KB of heap"};
  return kNames[kind];
}

Census Census::Take() {
  host::Preferences::Save();  // or a thread might be at it
  Census census;
  auto& counts = census.counts_;
  const host::MemoryUse memory = host::MemoryUse::Now();
  counts[HeapKB][""] =
      (__sanitizer_get_current_allocated_bytes ? int64_t(__sanitizer_get_current_allocated_bytes()) : memory.heapUsed) >> 10;
  counts[GraphicsKB][""] = memory.graphics >> 10;
  counts[SceneObjects] = CountScenes();
  counts[Assets] = CountAssets();
  counts[Assets]["parts of templates"] = host::Object::Count() - census.Sum(SceneObjects) - census.Sum(Assets);
  const auto& mapObjects = SlgGame::MapObjMgrMod::Inst().AllMapObjs();
  for (int slot = 0; slot < mapObjects.IndexedListCount(); ++slot)
    if (mapObjects[slot]) ++counts[MapObjects][host::Format("type {0}", int(mapObjects[slot]->ObjType()))];
  counts[Entities] = CountEntities();
  counts[AssetHandles] = CountHandles();
  counts[Timers] = {{"TimerMod", std::ssize(VlkGame::TimerMod::Functions())},
                    {"CountDownMod", std::ssize(VlkGame::CountDownMod::Inst().Functions())},
                    {"TimerModPasueBack", std::ssize(SlgGame::TimerModPasueBack::Functions())}};
  ForEachEvent([&](const char* name, size_t handlers) {
    if (handlers) counts[Listeners][name] = int64_t(handlers);
  });
  counts[Threads] = CountThreads();
  counts[Files] = CountFiles();
  return census;
}

int64_t Census::Sum(Kind kind) const {
  int64_t sum = 0;
  for (const auto& [where, count] : counts_[kind]) sum += count;
  return sum;
}

std::string Census::Leaks(const Census& since) const {
  std::string text;
  for (Kind kind = {}; kind < GraphicsKB; kind = Kind(kind + 1))
    for (const auto& [where, count] : counts_[kind]) {
      const auto before = since.counts_[kind].find(where);
      const int64_t more = count - (before == since.counts_[kind].end() ? 0 : before->second);
      const bool firstUse = kind == Assets && count == 1;  // of a shader, say, or of a built-in picture
      if (more > MostKept(kind, where) && !firstUse)
        text += host::Format("{0}{1} more {2} ({3})", text.empty() ? "" : ", ", more, NameOf(kind), where);
    }
  return text;
}

}  // namespace sample
