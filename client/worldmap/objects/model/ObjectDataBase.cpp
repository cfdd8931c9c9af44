/*
 * Gives map things their shared behaviour. Components note their changes, RefreshData gathers
 * these into one mask, lets the object react and then notifies the bus. Attach keeps the index by
 * which GetComponent finds a component. Clear readies an object for its next use: the components
 * stay attached and are only emptied, while node, content and listeners are left as they are.
 */
#include "worldmap/objects/model/ObjectDataBase.h"

#include "render/camera/CameraMgr.h"
#include "ui/framework/CameraUtils.h"
#include "worldmap/objects/model/ObjEvents.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/scene/layers/Content.h"
#include "worldmap/scene/nodes/NodeHelper.h"

namespace SlgGame {

using Velkin::BigSceneFx::NodeHelper;

bool ObjectDataBase::Init(int64_t newId) {
  id = newId;
  return true;
}

void ObjectDataBase::Clear() {
  Steps.Cancel();
  for (IMapObjDataComponent* component : _components) component->Clear();
  id = 0;
  version = 0;
  _forceVisible = _forceInVisible = IsSelecting = IsBossInvade = false;
  ExpressionId.clear();
}

void ObjectDataBase::RefreshDataDirectly(uint64_t mask) {
  if (LogicVisible()) _eventHandler.Notify_DataRefreshed(mask, false);
}

void ObjectDataBase::Refresh3DUI(uint64_t mask) {
  if (LogicVisible()) _eventHandler.Notify_DataRefreshed(mask, true);
}

uint64_t ObjectDataBase::RefreshData(uint64_t initDirty, bool forceRefreshEvent) {
  uint64_t mask = initDirty;
  OnRefreshEvent(mask);
  // Runs before the notification, so listeners find the object's own reaction done, such as the
  // node tag that MapObjBase sets. It runs for hidden objects too, whose changes are collected all
  // the same and not kept for later.
  OnRefreshEventComplete(mask);
  if (forceRefreshEvent || LogicVisible()) _eventHandler.Notify_DataRefreshed(mask, false);
  return mask;
}

void ObjectDataBase::OnRefreshEvent(uint64_t& mask) {
  for (IMapObjDataComponent* component : _components) component->OnRefreshEvent(mask);
}

bool ObjectDataBase::IsLoadedAndVisible() const {
  return baseContent && baseContent->ViewState() == Velkin::BigSceneFx::eViewContentState::Showing;
}

bool ObjectDataBase::IsInCamera() const {
  return CameraUtils::IsPosInCameraView(Position(), CameraMgr::Inst().CurrentMainCamera());
}

bool ObjectDataBase::IsMy() const {
  const int64_t player = PlayerId();
  // Without the lower bound, an object with no player (0) would count as his while his own id is
  // still 0.
  return player >= 1 && player == PlayerBaseDataMain::Inst().PlayerId;
}

bool ObjectDataBase::IsMyAlliance() const {
  const int64_t mine = PlayerBaseDataMain::Inst().AllianceId;
  return mine >= 1 && mine == AllianceId();
}

void ObjectDataBase::Attach(size_t classIndex, IMapObjDataComponent* component, const std::type_info& type) {
  if (classIndex >= _componentsIndexMapping.size()) _componentsIndexMapping.resize(classIndex + 1);
  // Thrown before anything is stored, so the object keeps the component that it had.
  if (_componentsIndexMapping[classIndex]) throw std::invalid_argument("The object has a " + host::ShortName(type) + " already");
  component->Owner = this;
  _components.push_back(component);
  // Stores the place plus one, as 0 means none: the first component of class 4 gives entry 4 the
  // value 1, and GetComponent subtracts it again. A uint8_t limits an object to 255 components.
  _componentsIndexMapping[classIndex] = uint8_t(_components.size());
}

void ObjectDataBase::ForceVisible(bool force) {
  if (std::exchange(_forceVisible, force) != force && node) NodeHelper::SetForceVisible(node, force);
}

void ObjectDataBase::ForceInVisible(bool force) {
  if (std::exchange(_forceInVisible, force) == force || !node) return;
  NodeHelper::SetForceInvisible(node, force);
  // Hiding has ended that for the node.
  if (!force && _forceVisible) NodeHelper::SetForceVisible(node, true);
}

void ObjectDataBase::RegNodeRemovedEvent(ObjEventAction callback) {
  _eventHandler.AddEventListener(NodeRemovedEvent::SEventId(), std::move(callback));
}

void ObjectDataBase::UnRegNodeRemovedEvent(const ObjEventAction& callback) {
  _eventHandler.RemoveEventListener(NodeRemovedEvent::SEventId(), callback);
}

void ObjectDataBase::RegDataRefreshEvent(ObjEventAction callback) {
  _eventHandler.AddEventListener(DataRefreshedEvent::SEventId(), std::move(callback));
}

void ObjectDataBase::UnRegDataRefreshEvent(const ObjEventAction& callback) {
  _eventHandler.RemoveEventListener(DataRefreshedEvent::SEventId(), callback);
}

}  // namespace SlgGame
