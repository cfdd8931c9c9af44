#pragma once
#include <map>

#include "game/MapObjRule.h"
#include "worldmap/scene/layers/Layer.h"

namespace Velkin::BigSceneFx {

// The tree of layers. Ids count from 0, the root's, in the order of making.
class LayerSystem : public SystemBase {
 public:
  using eMapObjType = SlgGame::eMapObjType;
  using Handler = std::unique_ptr<LayerLogicHandler>;
  static constexpr int MAX_LAYER = 64;
  static constexpr int LAYER_FAKE_ID_OVERRIDEAREA = 65;  // in the handles of override areas

  static LayerSystem& Inst();

  // Under the root where there is no parent. Both log, and answer none, for a name that is taken or doesn't begin with
  // "Layer", when there are too many, and without a map.
  Layer* CreateLayer(const std::string& name, Handler handler = nullptr, Layer* parent = nullptr);
  // Named after the first type. Throws std::invalid_argument for a type that has its layer already.
  Layer* CreateMapObjLayer(Handler handler, Layer* parent, const std::vector<eMapObjType>& types);

  Layer* Root() const { return GetLayer(0); }
  int LayerCount() const { return int(_layerList.size()); }
  bool Contains(int id) const { return size_t(id) < _layerList.size(); }
  Layer* GetLayer(int id) const { return Contains(id) ? _layerList[size_t(id)].get() : nullptr; }
  Layer* GetLayer(std::string_view name) const { return GetLayer(LayerNameToID(name)); }
  Layer* GetLayer(eMapObjType type) const { return GetLayer(MapObjTypeToId(type)); }
  int LayerNameToID(std::string_view name) const;  // both -1 for none
  int MapObjTypeToId(eMapObjType type) const;
  std::string LayerIDToName(int id) const { return Contains(id) ? GetLayer(id)->Name : ""; }

  // Those that are there when it begins.
  void ActionVisit(const Func<void, Layer*>& action) const;
  void SetLayerVisibleByMask(uint64_t mask);
  void GetDebugString(std::string& text) const;

  void Initialize(class Scene* scene, const SceneInitParam& para) override;
  void Update() override;
  void LateUpdate() override;
  void Dispose() override;

 private:
  LayerSystem() = default;
  Layer* Add(const char* operation, const std::string& name, Handler handler, Layer* parent);

  std::vector<std::unique_ptr<Layer>> _layerList;
  std::vector<std::unique_ptr<Layer>> disposed_;  // a task may unload the map: its layer must outlast that call
  std::map<std::string, int, std::less<>> _layerMap;
  std::map<eMapObjType, int> _objTypeDic;
};

}  // namespace Velkin::BigSceneFx
