/*
 * Counts the living objects, lists them where asked, and destroys them in two stages. DestroyNow
 * ends an object and empties the references to it, but only queues its memory; Destroy merely
 * notes a due time. RunDestroys then ends what is due and deletes what was queued.
 */
#include "host/objects/Object.h"

#include <algorithm>
#include <atomic>
#include <map>
#include <memory_resource>
#include <mutex>
#include <unordered_set>
#include <vector>

#include "host/base/Clock.h"
#include "host/base/Log.h"
#include "host/objects/LivingObjects.h"

namespace host {
namespace {

std::atomic<int> objectCount{0}, lastId{0};

// Holds a Ref, so an object that is destroyed some other way before its time leaves an empty
// entry, not a dangling pointer.
struct Waiting {
  Ref<Object> thing;
  double due;
};
std::vector<Waiting> waiting;
std::vector<Object*> dead;

#ifdef NDEBUG
bool keepsList = false;
#else
bool keepsList = true;
#endif

struct Living {
  std::mutex lock;
  std::pmr::unsynchronized_pool_resource memory;
  std::pmr::unordered_set<Object*> all{&memory};
};
Living& TheLiving() {
  static Living* living = new Living;
  return *living;
}
void Note(Object* thing, bool lives) {
  if (!keepsList) return;
  Living& living = TheLiving();
  std::lock_guard guard(living.lock);
  if (lives) living.all.insert(thing);
  else living.all.erase(thing);
}

}  // namespace

void LivingObjects::Keep() { keepsList = true; }

std::vector<Object*> LivingObjects::All() {
  std::lock_guard guard(TheLiving().lock);
  return {TheLiving().all.begin(), TheLiving().all.end()};
}

void Object::ReportLeaks() {
  std::map<std::string, int> classes;
  for (Object* thing : LivingObjects::All()) ++classes[thing->GetType().Name()];
  std::string text;
  for (auto& [name, count] : classes) text += (text.empty() ? "" : ", ") + std::to_string(count) + " " + name;
  if (!text.empty()) Console::Write(LogType::Warning, "Never destroyed: " + text);
}

Object::Object() : instanceId_(++lastId) {
  ++objectCount;
  Note(this, true);
}
Object::~Object() {
  --objectCount;
  Note(this, false);
}
int Object::Count() { return objectCount; }

void Destroy(Object* thing, float delay) {
  // A due time of 0 has passed at the next RunDestroys; a delay of 0.5 asked for at 10 is due at
  // 10.5.
  if (thing) waiting.push_back({thing, delay > 0 ? Clock::Time() + delay : 0});
}

void DestroyNow(Object* thing) {
  // going_ stops a second call from within OnDestroyed, when the object still counts as alive.
  if (!thing || thing->going_ || !thing->Alive()) return;
  thing->going_ = true;
  // Before Expire, so references to the object still work while it cleans up.
  thing->OnDestroyed();
  thing->Expire();
  dead.push_back(thing);
}

void RunDestroys() {
  // By index, as OnDestroyed may call Destroy and make the vector grow; what it adds without delay
  // is ended in this same pass.
  for (size_t i = 0; i < waiting.size(); ++i)
    if (waiting[i].due <= Clock::Time()) DestroyNow(waiting[i].thing.get());
  std::erase_if(waiting, [](const Waiting& entry) { return !entry.thing; });
  while (!dead.empty()) {
    // Destructors may destroy more.
    std::vector<Object*> batch;
    batch.swap(dead);
    for (Object* thing : batch) delete thing;
    // Hands the emptied buffer back, so its capacity serves the next frame.
    if (dead.empty()) {
      batch.clear();
      dead.swap(batch);
    }
  }
}

}  // namespace host
