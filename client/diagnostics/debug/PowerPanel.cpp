/*
 * Reads battery, thermal and processor values from one-line text files and shows them on a panel.
 * Power turns the text into numbers and keeps its root folder and the values read once in a shared
 * Readings. Show loads the panel if it isn't there and enables its component; Update then takes a
 * sample about once a second, and LateUpdate writes the stored sample into the text. Hide disables
 * the component and unloads the panel.
 */
#include "diagnostics/debug/PowerPanel.h"

#include "game/TimeMod.h"
#include "host/base/Clock.h"
#include "host/base/Format.h"
#include "host/base/Numbers.h"
#include "host/base/Text.h"
#include "host/device/Device.h"
#include "host/device/Screen.h"
#include "host/draw/pipeline/PipelineAsset.h"
#include "host/objects/Fields.h"
#include "host/objects/GameObject.h"
#include "render/quality/QualityMod.h"
#include "ui/framework/FrameMgr.h"
#include "ui/framework/UIUtils.h"

namespace SlgGame {

REGISTER(PowerPanel);

namespace {

// An empty optional means not read yet, which differs from a reading of 0. Root replaces the whole
// struct, so the kept values go with the old folder.
struct Readings {
  std::string root = "/sys";
  std::optional<float> voltage;
  std::optional<int32_t> capacity;
  std::vector<int32_t> frequency;
} readings;

// Each of these files is one line.
std::optional<std::string> Read(const std::string& path) {
  std::ifstream file(readings.root + path);
  std::string line;
  std::getline(file, line);
  // An empty file still gives a string: getline then sets the fail bit, not the bad bit.
  return file.is_open() && !file.bad() ? std::optional(line) : std::nullopt;
}

std::optional<float> Number(const std::string& path) { return host::ParseNumber<float>(Read(path).value_or("")); }

float Battery(const char* value) { return Number(Format("/class/power_supply/battery/{0}", value)).value_or(0); }

std::string Temperature(int zone) {
  std::string folder = Format("/class/thermal/thermal_zone{0}/", zone);
  auto type = Read(folder + "type");
  auto thousandths = Number(folder + "temp");
  // The file holds thousandths of a degree: 41500 becomes 41.5.
  return type && thousandths ? Format("{0}:{1}", *type, *thousandths / 1000) : "不支持";
}

host::GameObject* FindPanel() {
  host::GameObject* root = VlkGame::FrameMgr::Inst().GetRoot();
  host::Transform* panel = root ? root->transform()->Find(PowerPanel::UI_NAME) : nullptr;
  return panel ? panel->gameObject() : nullptr;
}

// False where there is no panel.
bool Switch(bool on) {
  host::GameObject* panel = FindPanel();
  if (auto* component = panel ? panel->GetComponent<PowerPanel>() : nullptr) component->Enabled(on);
  return panel;
}

}  // namespace

void Power::Root(std::string folder) { readings = {std::move(folder)}; }

float Power::electricity() { return ToMA(Battery("current_now")); }

float Power::voltage() {
  if (!readings.voltage) readings.voltage = Battery("voltage_now") / 1e6f;
  return *readings.voltage;
}

int32_t Power::capacity() {
  if (!readings.capacity) {
    float percent = Battery("capacity");
    // The charge now, divided by the share it makes up: 2000 mAh at 50 percent gives 4000. A
    // percentage of 0 gives 0 instead of a division by zero.
    readings.capacity = percent > 0 ? host::Truncate(ToMA(Battery("charge_counter")) / (percent / 100)) : 0;
  }
  return *readings.capacity;
}

std::string Power::temperature() { return Temperature(9); }
std::string Power::gtemperature() { return Temperature(15); }

const std::vector<int32_t>& Power::frequencys() {
  readings.frequency.resize(size_t(host::Device::Current().processorCount));
  for (size_t i = 0; i < readings.frequency.size(); ++i) {
    auto text = Read(Format("/devices/system/cpu/cpu{0}/cpufreq/scaling_cur_freq", i));
    // A missing file ends the loop, whereas text that isn't a number just skips its processor.
    if (!text) break;
    if (auto kilohertz = host::ParseNumber<int32_t>(*text)) readings.frequency[i] = *kilohertz / 1000;
  }
  return readings.frequency;
}

void PowerPanel::Show() {
  if (!VlkGame::FrameMgr::Inst().GetRoot()) return;
  if (!FindPanel()) UIUtils::PreloadUI(UI_NAME, PREFAB_NAME);
  Switch(true);
}

void PowerPanel::Hide() {
  if (Switch(false)) UIUtils::UnloadUI(UI_NAME, PREFAB_NAME);
}

bool PowerPanel::IsShow() { return FindPanel() && FindPanel()->ActiveSelf(); }

void PowerPanel::Fields(host::FieldList& fields) { fields("battery", battery); }

void PowerPanel::Update() {
  // Stands before the return below so that frames between samples count too. The first frame is
  // taken in full, later ones by a fifth: 0.1 and then 0.2 seconds give 0.12.
  smoothDelta_ = std::lerp(smoothDelta_, host::Clock::DeltaTime(), smoothDelta_ > 0 ? 0.2f : 1.0f);
  if (host::Clock::Time() - t <= 1) return;
  t = host::Clock::Time();
  e = Power::electricity();
  // The averages are taken before the new reading is added. With 1 to 11 stored and 12 just read,
  // 1 is dropped; ma10 is 65 / 10 = 6.5, and ma5, from 7 to 11, is 9.
  if (eHistroy.size() > 10) {
    eHistroy.pop_front();
    ma10 = std::accumulate(eHistroy.begin(), eHistroy.end(), 0.0f) / 10;
    ma5 = std::accumulate(eHistroy.end() - 5, eHistroy.end(), 0.0f) / 5;
    // The maximum is over up to eleven of the ten-reading averages, not over single readings.
    if (eMA10Histroy.size() > 10) eMA10Histroy.pop_front();
    eMA10Histroy.push_back(ma10);
    maxE = std::ranges::max(eMA10Histroy);
  }
  eHistroy.push_back(e);
  f = Power::frequencys();
  FPS = smoothDelta_ > 0 ? host::Truncate(1 / smoothDelta_) : 0;
  tem = Power::temperature();
  gtem = Power::gtemperature();
}

void PowerPanel::LateUpdate() {
  if (!battery) return;
  _stringB.clear();
  auto add = [this](std::string_view line, const auto&... values) {
    host::FormatInto(line_, line, std::array<host::FormatArg, sizeof...(values)>{values...});
    _stringB += line_;
  };
  const TimeMod& time = TimeMod::Inst();
  add("帧率{0}\n", FPS);
  add("网速:{0}ms 最小:{1}ms 最大:{2}ms\n", time.SeverResponseTimeMs(), time.MinResponseTime(), time.MaxResponseTime());
  add("分辨率{0}X{1},{2:F1},{3:F1}\n", host::Screen::Width(), host::Screen::Height(), host::PipelineAsset::Current().renderScale,
      QualityMod::Inst().ResolutionScale);
  add("实时电流{0}毫安\n", e);
  add("电流5秒平均{0}毫安\n", ma5);
  add("电流10秒平均{0}毫安\n", ma10);
  add("电流10秒最大<color=orange>{0}</color>毫安\n", maxE);
  add("CPU温度{0}°\n", tem);
  add("GPU温度{0}°\n", gtem);
  battery->text(_stringB);
}

}  // namespace SlgGame
