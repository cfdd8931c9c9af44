#pragma once
#include <memory>
#include <string>

#include "host/base/Math.h"

namespace SlgGame {

class CommonContentResProxy;
class UILODCommonIcon;
namespace TableMain {
struct TableLodUIControl;
}

// The icon that stands for a proxy's model from afar.
class LodIcon {
 public:
  virtual std::string GetLodUIShowIcon() const;
  virtual std::string GetLodUIShowMiniIcon() const;
  virtual int32_t GetLodUIShowMiniIconViewLod() const;
  virtual host::Color GetLodUIColor() const { return {1, 1, 1, 1}; }

  void ShowLodUI();  // nothing while it shows
  void HideLodUI();
  void RefreshLodUIIcon();

 protected:
  explicit LodIcon(CommonContentResProxy* proxy) : proxy_(*proxy) {}
  ~LodIcon() = default;
  // Whether the camera is near enough for the model. Needs the row.
  bool ModelInSight() const;

  std::shared_ptr<UILODCommonIcon> uiLodComponent;
  const TableMain::TableLodUIControl* LodUIControl = nullptr;

 private:
  CommonContentResProxy& proxy_;
};

}  // namespace SlgGame
