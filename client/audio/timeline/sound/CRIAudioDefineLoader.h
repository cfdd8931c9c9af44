#pragma once
#include <map>

#include "audio/game/GameAudioMod.h"

namespace CRIAudio::Zarn {

// For authors: reads the table of sounds as the designers keep it. GBK, four lines of headings, then "id,sound,group,category".
class CRIAudioDefineLoader {
 public:
  using CriAudioConfig = SlgGame::CriAudioConfig;

  CRIAudioDefineLoader();
  std::string SoundPath;  // at first where it lies in the source tree

  const std::vector<CriAudioConfig>& LoadAudioDefList(bool bForceFresh);
  const std::map<int32_t, CriAudioConfig>& LoadAudioDefDic(bool bForceFresh);  // the first of each id
  void LoadCriAudioConfig(const std::string& path);                            // without that file all stays as it is

 private:
  void Add(const std::vector<std::string>& fields);

  std::vector<CriAudioConfig> _audioList;
  std::map<int32_t, CriAudioConfig> _audioIdIndexDic;
};

}  // namespace CRIAudio::Zarn
