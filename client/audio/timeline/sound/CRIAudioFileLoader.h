#pragma once
#include "audio/game/GameAudioMod.h"
#include "host/sound/SoundBank.h"

namespace CRIAudio::Zarn {

using SlgGame::CriAudioConfig;

// For authors: finds the sound projects and cue sheets in and below a folder, and checks the table of sounds against them.
// Each list is kept until a reload is forced. Paths below the packaged files are relative to those.
class CRIAudioFileLoader {
 public:
  enum class CueSheetSortType : int32_t { NameInc, NameDec, Id };
  enum class CueSortType : int32_t { Id, Name, TabId };

  struct InfoBase {
    std::string name;
    int32_t id = 0;
    std::string comment;
  };
  struct AcfInfo : InfoBase {
    std::string filePath;
  };
  struct AcbInfoBase : InfoBase {
    std::string acbPath, awbPath;
  };
  struct CueInfo : InfoBase {
    int32_t zarnTabId = 0;  // 0 where the table doesn't name it
    int64_t length = 0;     // milliseconds
    int32_t numLimits = 0;
    host::CueType cueType{};
    std::string acbFileName, categoryName;
    bool isPublic = false;
  };
  struct AcbInfo : AcbInfoBase {
    std::vector<CueInfo> cueInfoList, unUsedCueInfoList;
    bool sortOrder = true;  // the next sort ascends

    void SortCueInfo(CueSortType type);
  };

  CueSheetSortType cuesheetSortType = CueSheetSortType::NameInc;  // of the next sort

  const std::vector<AcfInfo>& GetAcfInfoList(bool forceReload, const std::string& searchPath);
  const std::vector<AcbInfoBase>& GetAcbBaseInfoList(bool forceReload, const std::string& searchPath);
  // With the cues. The errors are the definitions whose sheet, named by their category, lacks their sound.
  std::vector<AcbInfo>& GetAcbInfoList(bool forceReload, const std::string& searchPath,
                                       const std::vector<CriAudioConfig>* gameCueDefList,
                                       std::vector<CriAudioConfig>* errorListOut);
  void SortCueSheet();
  void ResetInfo();  // the list without cues stays

 private:
  std::vector<AcfInfo> acfInfoList;
  std::vector<AcbInfoBase> acbInfoBaseList;
  std::vector<AcbInfo> acbInfoList;
  bool gotAcfList = false, gotAcbBaseList = false, gotAcbList = false;
};

}  // namespace CRIAudio::Zarn
