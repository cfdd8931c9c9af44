/*
 * Reads resource reports into fields and writes them in two layouts. The text layout starts with
 * four header lines, type, title, time and tips, followed by entries of key, tab and value;
 * Write() produces it from what AddData collected. The CSV layout keeps title and type in its last
 * two lines, where Write(data) puts them after the caller's data. Problems while reading are
 * written to the console and leave the remaining fields unset.
 */
#include "diagnostics/resources/ResourceReportData.h"

#include "diagnostics/DatedLogFile.h"
#include "host/base/Files.h"
#include "host/base/Folders.h"
#include "host/base/Format.h"
#include "host/base/Log.h"
#include "host/base/Strings.h"
#include "host/base/Text.h"

using host::kByteOrderMark;

namespace {

float Number(std::string_view text) { return host::ParseNumber<float>(text).value_or(0); }

// The views point into the caller's text, which has to outlive them.
std::vector<std::string_view> Lines(std::string_view text) {
  text = host::WithoutByteOrderMark(text);
  auto lines = host::Split(text, "\n");
  // A final line break leaves an empty last piece. It has to go, because the CSV layout is read
  // from the end.
  if (lines.back().empty()) lines.pop_back();
  for (std::string_view& line : lines)
    if (line.ends_with('\r')) line.remove_suffix(1);
  return lines;
}

}  // namespace

ResourceReportData::ResourceReportData(const std::string& path) : ReadPath(path) {
  if (path.empty()) {
    host::Console::Write(host::LogType::Error, "ResourceReportData Input Path Is Null！");
    return;
  }
  std::string extension = std::filesystem::path(path).extension(), text;
  extension = host::Lower(extension);
  // The extension is in lower case by now, so ".CSV" matches too. If it contains "txt", that wins.
  if (extension.find("txt") == extension.npos && extension.find("csv") != extension.npos) eFileType = EFileType::CSV;
  try {
    text = host::ReadFile(path);
  } catch (const std::runtime_error&) {
    Complain("can't be read");
    return;
  }

  auto lines = Lines(text);
  // CSV needs its title and type lines, text its four header lines; below that the indexing would
  // run past the end.
  if (lines.size() < (eFileType == EFileType::CSV ? 2 : 4)) {
    Complain("is too short");
  } else if (eFileType == EFileType::TXT) {
    ReadText(lines);
  } else {
    ReadType(lines.back());
    Title = lines[lines.size() - 2];
  }
}

void ResourceReportData::Complain(std::string_view problem) const {
  host::Console::Write(host::LogType::Error, Format("[ResourceReportData] {0} {1}", ReadPath, problem));
}

void ResourceReportData::ReadType(std::string_view line) {
  auto parts = host::Split(line, "=");
  // Expects the form "ReportType=3" and uses what follows the equals sign. Otherwise EType keeps
  // its value and the line is reported.
  auto type = parts.size() < 2 ? std::nullopt : host::ParseNumber<int32_t>(parts[1]);
  if (type) EType = EReportType(*type);
  else Complain(Format("has a bad line: {0}", line));
}

void ResourceReportData::ReadText(std::span<const std::string_view> lines) {
  ReadType(lines[0]);
  if (EType == EReportType::SceneHideGameObject) OrderFun = [](const ReportSubData& entry) { return Number(entry.Value); };
  // Orders by the number before the first dash: "12.5-x" counts as 12.5, and a value without a
  // number as 0.
  if (EType == EReportType::SceneTexture)
    OrderFun = [](const ReportSubData& entry) { return Number(host::Split(entry.Value, "-")[0]); };
  Title = lines[1];
  Time = lines[2];
  Tips = lines[3];
  for (std::string_view line : lines.subspan(4)) {
    auto parts = host::Split(line, "\t");
    if (parts.size() < 2) Complain(Format("has a bad line: {0}", line));
    else reportDataList.push_back({std::string(parts[0]), std::string(parts[1])});
  }
}

void ResourceReportData::AddData(const std::string& key, const std::string& value) {
  // A repeated key extends its entry: "a" and then "b" give "a b".
  if (auto [entry, added] = datas.try_emplace(key, value); !added) entry.value() += " " + value;
}

// The count stands after the last dash of the key, and the higher one comes first. "wall-2"
// against "door-5" gives 1, so door leads.
int ResourceReportData::SceneShareResSort(const std::string& a, const std::string& b) {
  auto count = [](const std::string& key) { return host::ParseNumber<int32_t>(host::Split(key, "-").back()).value_or(0); };
  return (count(a) < count(b)) - (count(a) > count(b));
}

void ResourceReportData::Write() const {
  std::string text = Format("ReportType={0}\n{1}\n{2}\n{3}\n", EType, Title, SlgGame::DateAndTimeText(), Tips);
  std::vector<std::pair<std::string, std::string>> entries(datas.begin(), datas.end());
  bool shared = EType == EReportType::SceneShareRes;
  if (shared) std::ranges::stable_sort(entries, [](auto& a, auto& b) { return SceneShareResSort(a.first, b.first) < 0; });
  // For shared resources the count served only to sort and is cut off: "wall-3" is written as
  // "wall".
  for (const auto& [key, value] : entries) text += (shared ? key.substr(0, key.rfind('-')) : key) + "\t" + value + "\n";
  WriteFile(text);
}

void ResourceReportData::Write(const std::string& data) const {
  // Title and type go last, where the constructor looks for them in a CSV file.
  WriteFile(Format("{0}{1}解决方案:\n{2}\n{3}\nReportType={4}\n", kByteOrderMark, data, Tips, Title, EType));
}

void ResourceReportData::WriteFile(const std::string& content) const {
  std::string folder = host::Folders::FilePath(host::Folders::PackagedAssets()) + "/" + WritePath + "/";
  std::filesystem::create_directories(folder);
  host::WriteFile(folder + FileName, content);
}
