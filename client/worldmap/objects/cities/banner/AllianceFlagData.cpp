/*
 * Turns a banner string into table rows, picture names and a colour. Recv splits the string, falls
 * back to a default banner when fields are missing, then finds the rows and lets ReadColor deal
 * with the last field. The effect names are built once there, and the Model getters put a stock
 * picture in place of an empty one.
 */
#include "worldmap/objects/cities/banner/AllianceFlagData.h"

#include "battle/FightConst.h"
#include "config/tables/TableAlliance_Flag.h"
#include "host/base/Format.h"
#include "host/base/Text.h"
#include "worldmap/objects/cities/banner/AllianceFlagUtils.h"
#include "worldmap/objects/constants/GameConst.h"

namespace SlgGame {

using TableMain::TableAlliance_Flag;
using Layer = AllianceConst::EBannerLayer;

namespace {

// A field that is no number, or whose row does not exist, gives the first row of its layer. Null
// is left only for a layer without rows.
const TableAlliance_Flag* RowOf(std::string_view field, Layer layer) {
  if (auto id = host::ParseNumber<int32_t>(field))
    if (auto* row = TableAlliance_Flag::Get(*id, true)) return row;
  auto rows = AllianceFlagUtils::GetLayerConfig(layer);
  return rows.empty() ? nullptr : rows[0];
}

}  // namespace

const std::string& AllianceFlagData::DefaultBanner() {
  // Kept once made, because MakeFlag picks a random colour: one object then shows the same default
  // each time. An empty result is not kept as final, and is tried again at the next call.
  if (_alldefaultBanner.empty()) _alldefaultBanner = AllianceFlagUtils::MakeFlag(false, false);
  return _alldefaultBanner;
}

bool AllianceFlagData::Recv(std::optional<std::string_view> banner, bool) {
  if (banner == _banner) return true;
  _banner = banner;
  auto fields = host::Split(BannerString(), "#");
  _bFirstState = fields.size() >= 4;
  if (fields.size() < 3) fields = host::Split(DefaultBanner(), "#");
  if (fields.size() < 3) return false;

  // The flag serves as the offset. "0#12#34#5" has four fields, so reading starts at 1: frame 12,
  // icon 34, colour 5. "12#34#5" starts at 0, and so does the default, which has three fields.
  size_t at = _bFirstState;
  _bgFrameDef = RowOf(fields[at], Layer::Layer1_ShapeFrame);
  _iconDef = RowOf(fields[at + 1], Layer::Layer2_IconImg);
  effBg_ = _bgFrameDef ? Format("Eff_{0}", BgImg()) : "";
  effFrame_ = _bgFrameDef ? Format("Eff_{0}", FrameImg()) : "";
  effIcon_ = _iconDef ? Format("Eff_{0}", IconImg()) : "";
  ReadColor(fields[at + 2]);
  return true;
}

void AllianceFlagData::ReadColor(std::string_view field) {
  // Length alone decides, so "127" is an index and not a short colour code.
  bool isIndex = field.size() <= 3;
  if (auto code = isIndex ? std::nullopt : host::ParseColor("#" + std::string(field))) {
    // Must come before the slider value, which is worked out from _bgColor.
    BgColor(host::ToColor(*code));
    float place =
        AllianceFlagUtils::GetFlagColorSliderValue(AllianceConst::FlagBgColorMax, AllianceConst::FlagBgColorMin, _bgColor);
    // Here the progress is a percentage of the ramp, not an index. "FFFF4B" has green at the top
    // and blue at the bottom, with red at the end of the fifth segment: 5/6, which gives 83.
    BgColorProgress = host::Truncate(std::floor(place * 100));
    StrBg = ToText(BgColorProgress);
    return;
  }
  // Reached by indexes and also by long fields that do not parse as a colour. The latter, like a
  // short field that is no number, get a random index.
  auto index = isIndex ? host::ParseNumber<int32_t>(field) : std::nullopt;
  BgColorProgress = index ? *index : AllianceFlagUtils::GetRandomFragValue();
  StrBg = index ? std::string(field) : ToText(BgColorProgress);
  BgColor(AllianceFlagUtils::GetFlagSliderColor(BgColorProgress));
}

host::Color AllianceFlagData::GetBgColorByRace(eRaceType race) {
  switch (race) {
    case eRaceType::Human: return FightConst::TroopsWorldShowColorRZ;
    case eRaceType::Elf: return FightConst::TroopsWorldShowColorJL;
    case eRaceType::Orc: return FightConst::TroopsWorldShowColorSZ;
    case eRaceType::Undead: return FightConst::TroopsWorldShowColorXL;
    default: return GameConst::COLOR_SELF;
  }
}

std::string_view AllianceFlagData::BgImg() const { return _bgFrameDef ? _bgFrameDef->Res1 : ""; }
std::string_view AllianceFlagData::FrameImg() const { return _bgFrameDef ? _bgFrameDef->Res2 : ""; }
std::string_view AllianceFlagData::IconImg() const { return _iconDef ? _iconDef->Res1 : ""; }
std::string_view AllianceFlagData::ShapeEffect() const { return _iconDef ? _iconDef->EffectName : ""; }

static const std::string& OrDefault(const std::string& image) {
  // Static, so that the reference returned stays valid after the call.
  static const std::string none = GameConst::ALLIANCE_FLAG_DEFAULT;
  return image.empty() ? none : image;
}

const std::string& AllianceFlagData::ModelBgImg() const { return OrDefault(effBg_); }
const std::string& AllianceFlagData::ModelFrameImg() const { return OrDefault(effFrame_); }
const std::string& AllianceFlagData::ModelIconImg() const { return OrDefault(effIcon_); }

}  // namespace SlgGame
