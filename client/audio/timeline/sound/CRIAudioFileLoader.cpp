/*
 * Searches a folder tree for .acf and .acb files and lists them, reading each sheet's cues where
 * asked. Search gives the sorted paths, SheetInfo pairs an .acb with its .awb, and ListCues
 * divides the cues into used and unused by the table of sounds. GetAcbInfoList then compares that
 * table with what was found. Failed searches and reads are logged and leave lists shorter or
 * empty. The two sort methods reorder in place and set up a different order for the next call.
 */
#include "audio/timeline/sound/CRIAudioFileLoader.h"

#include <strings.h>

#include <algorithm>
#include <filesystem>
#include <optional>
#include <set>

#include "host/base/Folders.h"
#include "host/base/Format.h"
#include "host/base/Log.h"

namespace fs = std::filesystem;
using host::LogType;

namespace CRIAudio::Zarn {
namespace {

using Loader = CRIAudioFileLoader;

void Tell(LogType type, const std::string& text) { host::Console::Write(type, "[CRIAudioFileLoader] " + text); }

// In the order of their paths. None where the search failed.
std::optional<std::vector<fs::path>> Search(const std::string& folder, std::string_view extension, std::string_view kind) {
  if (folder.empty() || folder.find('\0') != folder.npos) {
    Tell(LogType::Warning, "Insufficient search path. Please check the path for file searching.");
    return std::nullopt;
  }
  try {
    if (!fs::exists(folder)) {
      Tell(LogType::Warning, "Search path not found: " + folder);
      return std::nullopt;
    }
    std::vector<fs::path> files;
    for (const auto& entry : fs::recursive_directory_iterator(fs::absolute(folder)))
      if (entry.path().extension() == extension && entry.is_regular_file()) files.push_back(entry.path());
    // Directory iteration has no defined order; sorting keeps the ids, which are places in this
    // list, the same from run to run while the files are the same.
    std::ranges::sort(files);
    return files;
  } catch (const fs::filesystem_error& error) {
    Tell(LogType::Error, Format("Error getting {0} files. Message: {1}", kind, error.what()));
    return std::nullopt;
  }
}

std::string Relative(const fs::path& file) {
  std::string path = file, packaged = host::Folders::PackagedAssets() + "/";
  // The slash in the prefix stops a sibling folder with a longer name from matching: with /a/b as
  // the packaged folder, /a/bc/x stays whole.
  return path.starts_with(packaged) ? path.substr(packaged.size()) : path;
}

Loader::AcbInfoBase SheetInfo(const fs::path& file, size_t place) {
  fs::path sounds = fs::path(file).replace_extension(".awb");
  std::error_code error;
  return {{file.stem(), int32_t(place)}, Relative(file), fs::exists(sounds, error) ? Relative(sounds) : ""};
}

// The try covers the whole body: a sheet that can't be read stays in the caller's list without
// cues, and the caller goes on to the next.
void ListCues(Loader::AcbInfo& sheet, const std::vector<CriAudioConfig>* definitions) try {
  auto bank = host::SoundBank::Read(sheet.acbPath, sheet.awbPath);
  for (const host::Cue& cue : bank->cues) {
    // The first used cue with an id wins; later ones are logged and left out of both lists.
    if (std::ranges::count(sheet.cueInfoList, cue.id, &Loader::CueInfo::id)) {
      Tell(LogType::Error, Format("找到相同CueId={0}, CueSheet={1}, CueName={2}", cue.id, sheet.name, cue.name));
      continue;
    }
    Loader::CueInfo info{{cue.name, cue.id, cue.userData}, 0, cue.LengthMs(), cue.limit, cue.Type(), sheet.name, "", cue.isPublic};
    bool used = true;
    if (definitions) {
      // The name alone decides, so with several definitions of one name the first gives the id and
      // category. Without a table each cue counts as used and zarnTabId stays 0.
      auto definition = std::ranges::find(*definitions, cue.name, &CriAudioConfig::soundName);
      used = definition != definitions->end();
      if (used) {
        info.zarnTabId = definition->id;
        info.categoryName = definition->categoryName;
      }
    }
    (used ? sheet.cueInfoList : sheet.unUsedCueInfoList).push_back(std::move(info));
  }
} catch (const std::runtime_error& error) {
  Tell(LogType::Error, std::string("加载ACB文件出错:") + error.what());
}

// As a reader expects: by the letters first, then small before capital.
bool NameBefore(const std::string& a, const std::string& b) {
  int order = strcasecmp(a.c_str(), b.c_str());
  // Capitals have lower codes than small letters in ASCII, so > puts "ab" before "Ab". It also
  // gives names that differ only in case a fixed order.
  return order != 0 ? order < 0 : a > b;
}

}  // namespace

void Loader::AcbInfo::SortCueInfo(CueSortType type) {
  if (cueInfoList.empty()) return;
  auto before = [type](const CueInfo& a, const CueInfo& b) {
    return type == CueSortType::Name ? NameBefore(a.name, b.name)
           : type == CueSortType::Id ? a.id < b.id
                                     : a.zarnTabId < b.zarnTabId;
  };
  // Swapping the arguments to descend keeps the comparison strict, as the sort requires; negating
  // it would call equal cues less than each other.
  std::ranges::stable_sort(cueInfoList,
                           [&](const CueInfo& a, const CueInfo& b) { return sortOrder ? before(a, b) : before(b, a); });
  sortOrder = !sortOrder;
}

const std::vector<Loader::AcfInfo>& Loader::GetAcfInfoList(bool forceReload, const std::string& searchPath) {
  if (gotAcfList && !forceReload) return acfInfoList;
  // Set before the search, so a failed one is also remembered as an empty list until a reload is
  // forced or ResetInfo is called.
  gotAcfList = true;
  acfInfoList.clear();
  if (auto files = Search(searchPath, ".acf", "ACF"))
    for (const fs::path& file : *files) acfInfoList.push_back({{file.stem(), int32_t(acfInfoList.size())}, Relative(file)});
  return acfInfoList;
}

const std::vector<Loader::AcbInfoBase>& Loader::GetAcbBaseInfoList(bool forceReload, const std::string& searchPath) {
  if (gotAcbBaseList && !forceReload) return acbInfoBaseList;
  acbInfoBaseList.clear();
  if (auto files = Search(searchPath, ".acb", "ACB")) {
    for (const fs::path& file : *files) acbInfoBaseList.push_back(SheetInfo(file, acbInfoBaseList.size()));
    // Set only after a successful search: a folder that wasn't found is looked for again at the
    // next call.
    gotAcbBaseList = true;
  }
  return acbInfoBaseList;
}

std::vector<Loader::AcbInfo>& Loader::GetAcbInfoList(bool forceReload, const std::string& searchPath,
                                                     const std::vector<CriAudioConfig>* gameCueDefList,
                                                     std::vector<CriAudioConfig>* errorListOut) {
  if (gotAcbList && !forceReload) return acbInfoList;
  gotAcbList = true;
  acbInfoList.clear();
  if (errorListOut) errorListOut->clear();
  auto files = Search(searchPath, ".acb", "ACB");
  if (!files) return acbInfoList;
  // Pairs the sheet with the cue, so a sound that exists only in another sheet than its category
  // names still counts as missing.
  std::set<std::pair<std::string, std::string>> named;  // sheet, cue
  for (const fs::path& file : *files) {
    acbInfoList.push_back({SheetInfo(file, acbInfoList.size())});
    ListCues(acbInfoList.back(), gameCueDefList);
    for (const CueInfo& cue : acbInfoList.back().cueInfoList) named.emplace(cue.acbFileName, cue.name);
  }
  if (gameCueDefList && errorListOut)
    std::ranges::copy_if(*gameCueDefList, std::back_inserter(*errorListOut),
                         [&](const CriAudioConfig& one) { return !named.contains({one.categoryName, one.soundName}); });
  return acbInfoList;
}

void Loader::SortCueSheet() {
  using enum CueSheetSortType;
  std::ranges::stable_sort(acbInfoList, [&](const AcbInfo& a, const AcbInfo& b) {
    return cuesheetSortType == Id        ? a.id < b.id
           : cuesheetSortType == NameInc ? NameBefore(a.name, b.name)
                                         : NameBefore(b.name, a.name);
  });
  cuesheetSortType = cuesheetSortType == NameInc ? NameDec : cuesheetSortType == NameDec ? Id : NameInc;
}

void Loader::ResetInfo() {
  acfInfoList.clear();
  acbInfoList.clear();
  gotAcfList = gotAcbList = false;
}

}  // namespace CRIAudio::Zarn
