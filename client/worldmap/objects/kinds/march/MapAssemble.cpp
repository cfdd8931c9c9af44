/*
 * Loads a rally's convoy from server messages and works out what its goods are worth after tax. A
 * map object message is unpacked in steps: the march's kind leads to the assemble info and this to
 * the base info, while the route is loaded last. Parts that are missing are skipped, so what an
 * earlier message set remains. Refresh flags pass through the base and then the relation, which
 * can both change the mask.
 */
#include "worldmap/objects/kinds/march/MapAssemble.h"

#include "engine/core/D.h"
#include "messages/game/map_objects.h"
#include "protocol/worldmap/FieldVisitor.h"
#include "worldmap/objects/components/owner/MapObjPlayerInfoComponent.h"
#include "worldmap/objects/components/owner/MapObjRelationComponent.h"
#include "worldmap/objects/kinds/march/MapAssembleContent.h"

namespace SlgGame {

MapAssemble::MapAssemble()
    : _playerInfoData(AddComponent<MapObjPlayerInfoComponent>()),
      _relationData(AddComponent(std::make_unique<MapObjRelationComponent>(this, _playerInfoData))),
      _assembleBasicesData(AddComponent<MapAssembleBasicesComponent>()) {}

MapAssembleContent* MapAssemble::Content() const { return dynamic_cast<MapAssembleContent*>(baseContent); }

int64_t MapAssemble::CurCurrencyCntTaxRate() const {
  // Rounds up, in favour of what is left: 10 goods at a rate of 0.25 leave 7.5, which gives 8. A
  // rate of 0 gives the full count.
  return host::Truncate<int64_t>(std::ceil((1 - _assembleBasicesData->TaxRate) * float(CurCurrencyCnt())));
}

bool MapAssemble::LoadData(const Message::MapObject& msg) {
  MapSingle::LoadData(msg);
  auto* march = msg.March() ? msg.March()->ObjInfo() : nullptr;
  // A message without march data is no failure: the common part is loaded and the rest stays as it
  // was.
  if (!march) return true;
  if (auto* kind = march->MarchKind()) {
    if (kind->HasMarchKind()) _marchKind = kind->MarchKind();
    if (kind->AssembleInfo()) LoadData(*kind->AssembleInfo());
  }
  // The route comes after the kind and its base info, so these are up to date when the route is
  // taken over.
  if (march->RouteInfo()) LoadData(*march->RouteInfo(), false);
  return true;
}

bool MapAssemble::LoadData(const Message::MarchAssembleInfoMsg& info) {
  if (info.BaseInfo()) LoadData(*info.BaseInfo());
  if (info.CurrencyList()) _assembleBasicesData->SetCurrencyList(info.CurrencyList());
  // A table id of 0 is reported with the whole message but does not stop the load. An absent id is
  // not reported.
  if (info.HasTabId() && info.TabId() == 0)
    VlkGame::D::Error("[MapAssemble.LoadData] msg TabId == 0 msgDetail:{0}", Message::DumpText(info));
  if (info.HasTaxRate()) _assembleBasicesData->TaxRate = info.TaxRate();
  return true;
}

bool MapAssemble::LoadData(const Message::MarchBaseInfoMsg& info) {
  MapSingle::LoadData(info);
  // The base reads the march's common data first; the owner's data come from the same message.
  LoadOwner(info);
  return true;
}

void MapAssemble::OnRefreshEvent(uint64_t& mask) {
  MapSingle::OnRefreshEvent(mask);
  // Runs after the base because it gets the mask by reference and so sees the bits the base has
  // added.
  _relationData->OnRefreshEvent(mask);
}

void MapAssemble::RemoveNode(bool destroyed) {
  // Kind decides whether the node is to go; the base removes it just when the answer is yes.
  if (Kind.RemoveNode(*this)) MapSingle::RemoveNode(destroyed);
}

std::string MapAssemble::GetDebugString(bool) const {
  // Ignores the flag for detail and asks the base for its short form.
  return host::Format("MapAssemble {0},PlayerName={1}  PlayerId={2} ", MapSingle::GetDebugString(false),
                      _playerInfoData->PlayerName(), PlayerId());
}

}  // namespace SlgGame
