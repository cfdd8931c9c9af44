/*
 * Writes resource messages to the console and to a file of this run, and collects the names of
 * missing resources by kind. One switch, kept in the preferences, governs Info and WriteLog;
 * errors and missing names are taken regardless of it. Call InitDebugSettings first to get the
 * stored value.
 */
#include "resources/ResLogger.h"

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "host/base/Clock.h"
#include "host/base/Date.h"
#include "host/base/Folders.h"
#include "host/base/Strings.h"
#include "host/base/Text.h"
#include "host/device/Preferences.h"
#include "resources/bundles/VlkBundleInfo.h"
#include "util/EnumValues.h"

namespace Velkin::Resources::Standard {

bool ResLogger::mEnableLog = false;

namespace {
constexpr std::string_view kEnableLog = "ResLogger.EnableLog";

std::vector<RecordMissingResource> missingRes;  // in the order in which the kinds came up
}  // namespace

void ResLogger::InitDebugSettings() { mEnableLog = host::Preferences::GetInt(kEnableLog) != 0; }
void ResLogger::EnableLog(bool enable) {
  mEnableLog = enable;
  host::Preferences::SetInt(kEnableLog, enable);
}

void ResLogger::Write(bool error, const std::string& text) {
  // The frame number goes in front, and the text is appended after formatting, so braces in it are
  // left alone.
  host::Console::Write(error ? host::LogType::Error : host::LogType::Log,
                       host::Format("[RES][{0}][{1}]", error ? "ERROR" : "INFO", host::Clock::FrameCount()) + text);
}

std::string ResLogger::GetLogPath(std::string_view subPath) { return host::Folders::PersistentData() + "/" + std::string(subPath); }

std::string ResLogger::GetTimeStamp() {
  host::Date now = host::Date::Now();
  // Two digits for each part after the year make the stamps sort by time as text.
  return host::Format("{0}{1:D2}{2:D2}{3:D2}{4:D2}{5:D2}", now.year, now.month, now.day, now.hour, now.minute, now.second);
}

void ResLogger::WriteLog(std::string_view line) {
  if (!mEnableLog) return;
  // Set up by the first line that is written while logging is on; later lines of the run go to the
  // same file, named after that moment.
  static const std::string path = [] {
    std::filesystem::create_directories(GetLogPath("ResLog"));
    return GetLogPath("ResLog") + "/res_" + GetTimeStamp() + ".log";
  }();
  Append(path, std::string(line) + "\n");
}

void ResLogger::Append(const std::string& path, std::string_view text) {
  std::ofstream file(path, std::ios::app);
  // Flushed before the check, because a full disk may only show when the buffer is written out.
  if (!(file << text).flush()) throw std::runtime_error("can't write " + path);
}

void ResLogger::AddMissingResource(const std::string& asset) {
  if (asset.empty()) return;
  auto parts = host::Split(asset, ".");
  // A name without a dot has no extension and ends up under None.
  std::string extension(parts.size() > 1 ? parts[1] : "");
  extension = host::Lower(extension);
  using enum RecordMissingResource::MissingType;
  // Compared in lower case, so "icon.PNG" counts as a Texture; other extensions go under None.
  auto type = extension == "png" ? Texture : extension == "prefab" ? Prefab : extension == "asset" ? Asset : None;
  auto record = std::ranges::find(missingRes, type, &RecordMissingResource::Type);
  // The first name of a kind creates its record. The reference is used up before the vector can
  // grow again.
  auto& assets = (record == missingRes.end() ? missingRes.emplace_back(type) : *record).Assets;
  if (std::ranges::find(assets, asset) == assets.end()) assets.push_back(asset);
}

void ResLogger::PrintMissingInfo(std::string& text) {
  for (auto& record : missingRes) record.WriteTo(text);
}

void ResLogger::LogBundleInfo(const VlkBundleInfo& info) {
  std::string text = host::Format("BundleInfo: {0}, DependsOn: {1}", info.Name, info.DependsOn.size());
  for (const std::string& needed : info.DependsOn) text += "\n\t" + needed;
  // Passed without arguments, so the text isn't taken for a format even if a name has braces.
  Info(text);
}

void RecordMissingResource::WriteTo(std::string& text) const {
  text += "Missing Resource Type : " + std::string(Utils::EnumName(Type)) + "\n";
  for (const std::string& asset : Assets) text += asset + "\n";
}

}  // namespace Velkin::Resources::Standard
