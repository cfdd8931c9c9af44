/*
 * Declares the convoy as a single moving map object with its own owner, relation and goods.
 * Several LoadData overloads take the nested messages: the one for a map object calls that for the
 * assemble info, which calls the one for the base info. Counts and currencies are read from the
 * basics component, so the object keeps no copy that could differ from it.
 */
#pragma once
#include "worldmap/objects/components/moving/MapAssembleBasicesComponent.h"
#include "worldmap/objects/constants/MapConst.h"
#include "worldmap/objects/kinds/moving/MapSingle.h"

namespace SlgGame {

class MapAssembleContent;

// A rally's convoy, which carries goods for a tax. Only the hot-update half makes one.
class MapAssemble : public MapSingle {
 public:
  using enum EObjectViewStateType;
  // Model fills the first two of the four places and icon the last two, so the content must
  // register a state for both. The click type is the one for other players' convoys; the proxy
  // deals with one's own.
  static constexpr KindInfo Kind = RouteKind(eMapObjType::Assemble, MapConst::ClickType_OtherAssemble, {Model, Model, Icon, Icon});

  MapAssemble();
  MapAssembleContent* Content() const;
  const auto& CurrencyList() const { return _assembleBasicesData->CurrencyList(); }
  int64_t CurCurrencyCnt() const { return _assembleBasicesData->CurCurrencyCnt(); }
  int64_t CurCurrencyCntTaxRate() const;  // what is left after the tax

  eMapObjType ObjType() const override { return Kind.type; }
  using MapSingle::LoadData;
  bool LoadData(const Message::MapObject& msg) override;
  // Not an override: it is reached from the map object overload, or directly when the assemble
  // info comes by itself.
  bool LoadData(const Message::MarchAssembleInfoMsg& info);
  bool LoadData(const Message::MarchBaseInfoMsg& info) override;
  void OnRefreshEvent(uint64_t& mask) override;
  void CreateNode() override { CreateRouteNode(Kind); }
  void RemoveNode(bool destroyed) override;
  std::string GetDebugString(bool isDetail) const override;

 private:
  // Declared ahead of the relation, which takes it in the constructor; members are initialized in
  // the order of declaration.
  MapObjPlayerInfoComponent* const _playerInfoData;
  MapObjRelationComponent* const _relationData;
  MapAssembleBasicesComponent* const _assembleBasicesData;
};

}  // namespace SlgGame
