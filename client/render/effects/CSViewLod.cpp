/*
 * Shows and hides parts of a model by the map's view level or by a distance. ViewLodSwitch listens
 * to the level from Start to OnDestroy, hands changes to Refresh while enabled, and reads the
 * current level in OnEnable to make up for those it missed. Two of its subclasses test the level
 * against a range for each item; CSViewLodSimple swaps two sets, and listens to the distance
 * watcher instead where a distance is set.
 */
#include "render/effects/CSViewLod.h"

#include "facade/BigScene.h"
#include "worldmap/scene/systems/ViewDistWatcher.h"

using host::GameObject;
using Velkin::BigSceneFx::ViewDistWatcher;
using Map = Velkin::BigSceneFx::Facade::Common;

REGISTER(CSViewLod);
REGISTER(CSMapEffectCtrl);
REGISTER(CSViewLodSimple);

void ViewLodSwitch::Start() { Map::OnViewLodChanged += {this, &ViewLodSwitch::OnViewLodChanged}; }
void ViewLodSwitch::OnDestroy() { Map::OnViewLodChanged -= {this, &ViewLodSwitch::OnViewLodChanged}; }

void ViewLodSwitch::OnEnable() {
  if (Map::CurrentViewLod) Refresh(Map::CurrentViewLod());
}

void ViewLodSwitch::OnViewLodChanged(int32_t level) {
  if (ActiveAndEnabled()) Refresh(level);
}

void CSViewLod::Awake() {
  int level = 0;
  for (const Objects* objects : {&ViewLod1, &ViewLod2, &ViewLod3, &ViewLod4, &ViewLod5, &ViewLod6}) {
    ++level;
    for (GameObject* object : *objects) {
      if (!object) break;
      auto item = std::ranges::find_if(objectList, [&](const GameObjectItem& known) { return known.go.get() == object; });
      if (item == objectList.end()) item = objectList.insert(item, {object, level});
      // The first list sets the minimum and the latest one the maximum: an object listed at 2 and
      // 4 shows at 3 as well.
      item->maxViewLod = level;
    }
  }
}

void CSViewLod::Refresh(int level) {
  for (const GameObjectItem& item : objectList)
    if (item.go) item.go->SetActive(item.minViewLod <= level && level <= item.maxViewLod);
}

void CSViewLod::Fields(host::FieldList& f) {
  f("ViewLod1", ViewLod1);
  f("ViewLod2", ViewLod2);
  f("ViewLod3", ViewLod3);
  f("ViewLod4", ViewLod4);
  f("ViewLod5", ViewLod5);
  f("ViewLod6", ViewLod6);
}

void CSMapEffectCtrl::Refresh(int level) {
  for (const RendererItem& item : ItemList)
    if (item.Renderer) item.Renderer->Enabled(item.MinViewLod <= level && level <= item.MaxViewLod);
}

void CSViewLodSimple::Start() {
  if (SwitchViewDist <= 0) return ViewLodSwitch::Start();
  // Kept apart from the public field, so that OnDestroy unregisters under the same distance even
  // if the field has changed.
  watched_ = SwitchViewDist;
  Watch();
}

void CSViewLodSimple::OnEnable() {
  // Until Start has set it this is 0, and the base's call then changes nothing where a distance is
  // set, because Refresh checks for that.
  if (watched_) Watch();
  else ViewLodSwitch::OnEnable();
}

// Pooled effects and models outlast their map, but what it watched for them doesn't.
void CSViewLodSimple::Watch() {
  ViewDistWatcher& watcher = ViewDistWatcher::Inst();
  // Within one round the handler is registered already; enabling the object again would add it a
  // second time.
  if (round_ == watcher.Round()) return;
  round_ = watcher.Round();
  watcher.RegisterEventHandler(float(watched_), {this, &CSViewLodSimple::OnCrossed}, true);
}

void CSViewLodSimple::OnDestroy() {
  if (watched_) ViewDistWatcher::Inst().UnRegisterEventHandler(float(watched_), {this, &CSViewLodSimple::OnCrossed});
  else ViewLodSwitch::OnDestroy();
}

void CSViewLodSimple::Refresh(int level) {
  if (SwitchViewDist <= 0) Apply(level <= SwitchLODLevel);
}

void CSViewLodSimple::Apply(bool nearVisible) {
  // Far goes first, so an object in both lists ends up as Near wants it.
  for (GameObject* object : Far)
    if (object) object->SetActive(!nearVisible);
  for (GameObject* object : Near)
    if (object) object->SetActive(nearVisible);
}

void CSViewLodSimple::Fields(host::FieldList& f) {
  f("Near", Near);
  f("Far", Far);
  f("SwitchLODLevel", SwitchLODLevel);
  f("SwitchViewDist", SwitchViewDist);
}
