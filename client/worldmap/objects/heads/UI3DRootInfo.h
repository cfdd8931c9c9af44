#pragma once
#include <string>
#include <vector>

#include "host/base/Ref.h"
#include "worldmap/objects/heads/EHeadUIType.h"
#include "worldmap/objects/heads/IGameSceneUIOwnerGroup.h"

namespace host {
class Canvas;
class GraphicRaycaster;
class RectTransform;
class Transform;
}  // namespace host
namespace VlkGame {
class UILogicBase;
}

namespace SlgGame {

// A node of a screen below which head widgets hang.
struct UI3DRootInfo {
  eUI3DType type{};
  int layer = 0;
  Ref<host::Transform> root;
  Ref<VlkGame::UILogicBase> logic;
  bool active = true;
  float lastSortTime = 0, sortInterval = 0;  // for whoever sorts by depth
  Ref<host::Canvas> canvas;
  Ref<host::GraphicRaycaster> graphicRaycaster;
  bool forceUpdate = false;  // the next late pass places all its widgets
  float srcPlaneDistance = 0;
  bool activeInHome = false, ignoreHomeState = false;
  bool ShowsNow(bool inHome) const;
  // On a canvas in the world: widgets cover their point instead of standing at it, and stay on the screen.
  bool worldPosToUIPos = false, adjustUIPos = false;
};

// A small canvas for a few widgets of one template: when one changes, only these are put together anew.
class UI3DRootContainer : public IGameSceneUIOwnerGroup {
 public:
  static int MaxChildCnt;

  UI3DRootContainer(UI3DRootInfo& rootInfo, const std::string& resName, int canvasOrder);
  ~UI3DRootContainer() override;

  std::string resName;
  Ref<host::Canvas> canvas;
  Ref<host::RectTransform> widget;
  UI3DRootInfo* rootInfo;

  bool IsFull() const { return int(_uiSet.size()) >= MaxChildCnt; }
  bool AddChild(GameSceneUIBase* ui);
  void Remove(GameSceneUIBase* ui) override;

 private:
  friend class GameSceneUIMod;
  std::vector<Ref<GameSceneUIBase>> _uiSet;
  size_t index_ = 0;             // among those of its template
  size_t* firstOpen_ = nullptr;  // all of them before this one are full
};

}  // namespace SlgGame
