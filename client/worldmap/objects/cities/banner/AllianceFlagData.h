#pragma once
// An alliance's banner, which the server sends as "frame#icon#colour", or with a mark of its first state in front. The colour is
// an index of up to three characters, or four and more hexadecimal digits. What is wrong in it gives way to a default.
#include <optional>
#include <string>

#include "game/eRaceType.h"
#include "host/base/Math.h"

namespace SlgGame {

namespace TableMain {
struct TableAlliance_Flag;
}

class AllianceFlagData {
 public:
  // False only where not even the default banner can be had. The same banner again is not read.
  bool Recv(std::optional<std::string_view> banner, bool /*bEvent*/ = false);
  static host::Color GetBgColorByRace(eRaceType race);

  std::string_view BannerString() const { return _banner ? std::string_view(*_banner) : ""; }
  bool IsFirstState() const { return _bFirstState; }
  const TableMain::TableAlliance_Flag* BgFramDef() const { return _bgFrameDef; }
  const TableMain::TableAlliance_Flag* IconDef() const { return _iconDef; }

  const host::Color& BgColor() const { return _bgColor; }
  void BgColor(const host::Color& color) { _bgColor = _areaColor = color; }
  const host::Color& AreaColor() const { return _areaColor; }
  int32_t BgColorProgress = 0, AreaColorProgress = 0;
  std::string StrBg;

  // Pictures for screens, then for effects: empty without their row.
  std::string_view BgImg() const;
  std::string_view FrameImg() const;
  std::string_view IconImg() const;
  std::string_view ShapeEffect() const;
  const std::string& EffBgImg() const { return effBg_; }
  const std::string& EffFrameImg() const { return effFrame_; }
  const std::string& EffIconImg() const { return effIcon_; }
  // For models: never empty.
  const std::string& ModelBgImg() const;
  const std::string& ModelFrameImg() const;
  const std::string& ModelIconImg() const;

 private:
  const std::string& DefaultBanner();
  void ReadColor(std::string_view field);

  host::Color _bgColor, _areaColor;
  std::string _alldefaultBanner;
  bool _bFirstState = true;
  std::optional<std::string> _banner = "";
  const TableMain::TableAlliance_Flag *_bgFrameDef = nullptr, *_iconDef = nullptr;
  std::string effBg_, effFrame_, effIcon_;
};

}  // namespace SlgGame
