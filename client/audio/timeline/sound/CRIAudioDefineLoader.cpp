/*
 * Turns the designers' sound table into a list in file order and a map by id. Either getter loads
 * when its own container is empty or a reload is forced, and a load rebuilds both together.
 * FieldsOf splits each line and Add stores it; a line with bad quotes is logged and the rest still
 * load.
 */
#include "audio/timeline/sound/CRIAudioDefineLoader.h"

#include "host/base/Files.h"
#include "host/base/Folders.h"
#include "host/base/Format.h"
#include "host/base/Gbk.h"
#include "host/base/Log.h"
#include "host/base/Text.h"

namespace CRIAudio::Zarn {
namespace {

constexpr size_t kHeadings = 4;

void Error(const std::string& text) { host::Console::Write(host::LogType::Error, text); }

// A field in quotes may hold commas, and "" for a quote. None where such a field doesn't end as it must.
std::optional<std::vector<std::string>> FieldsOf(std::string_view line) {
  std::vector<std::string> fields;
  // The <= lets an empty field after a trailing comma count. For the two characters a, the first
  // field ends at 1, the loop steps to 2, which equals the size, and an empty second field is
  // added.
  for (size_t at = 0; at <= line.size(); ++at) {
    std::string& field = fields.emplace_back();
    if (!line.substr(at).starts_with('"')) {
      field = line.substr(at, line.find(',', at) - at);
      at += field.size();
      continue;
    }
    // Each pass takes the text up to the next quote; a doubled quote runs the loop's step, which
    // adds one quote and goes on. So "a""b" yields a"b.
    for (;; field += '"') {
      size_t quote = line.find('"', at + 1);
      if (quote == line.npos) return {};
      field += line.substr(at + 1, quote - at - 1);
      at = quote + 1;
      if (at == line.size() || line[at] == ',') break;
      if (line[at] != '"') return {};
    }
  }
  return fields;
}

}  // namespace

CRIAudioDefineLoader::CRIAudioDefineLoader()
    : SoundPath(host::Folders::PackagedAssets() + "/../../../../public/config/Feature/CSV/Table/Sound_Main.csv") {}

const std::vector<SlgGame::CriAudioConfig>& CRIAudioDefineLoader::LoadAudioDefList(bool bForceFresh) {
  if (bForceFresh || _audioList.empty()) LoadCriAudioConfig(SoundPath);
  return _audioList;
}

const std::map<int32_t, SlgGame::CriAudioConfig>& CRIAudioDefineLoader::LoadAudioDefDic(bool bForceFresh) {
  if (bForceFresh || _audioIdIndexDic.empty()) LoadCriAudioConfig(SoundPath);
  return _audioIdIndexDic;
}

void CRIAudioDefineLoader::LoadCriAudioConfig(const std::string& path) {
  std::string text;
  try {
    text = host::ReadFile(path);
  } catch (const std::runtime_error&) {
    return Error("文件不存在,Path=" + path);
  }
  text = host::FromGbk(text);
  _audioList.clear();
  _audioIdIndexDic.clear();
  std::vector<std::string_view> lines = host::Split(text, "\n");
  for (size_t i = kHeadings; i < lines.size(); ++i) {
    if (lines[i].ends_with('\r')) lines[i].remove_suffix(1);
    auto fields = FieldsOf(lines[i]);
    // The index counts from zero, so i + 1 is the line as an editor shows it.
    if (!fields) Error(Format("[CRIAudio] {0}, line {1}: its quotes don't match", path, i + 1));
    else if (fields->size() > 3) Add(*fields);
  }
}

void CRIAudioDefineLoader::Add(const std::vector<std::string>& fields) {
  auto id = host::ParseNumber<int32_t>(fields[0]);
  if (!id) Error("[CRIAudio][Tip]音效表格配置错误，ID={sid}");
  // A row with an unreadable id is kept under id 0, so a second such row is also reported as a
  // duplicate.
  _audioList.push_back({id.value_or(0), fields[1], fields[2], fields[3]});
  if (!_audioIdIndexDic.try_emplace(id.value_or(0), _audioList.back()).second)
    Error("[CRIAudio][Warning][Tip]音效表格出现重复ID，有可能配置错误，ID=" + fields[0] + "， Name=" + fields[1]);
}

}  // namespace CRIAudio::Zarn
