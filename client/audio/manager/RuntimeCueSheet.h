#pragma once
#include <iosfwd>
#include <memory>
#include <string>
#include <vector>

#include "host/sound/SoundBank.h"

namespace Velkin::Criware {

class VlkCriWarePlaybackHandle;

struct CueInfo {
  std::string Name;
  int32_t CueID = 0;
};

struct CueSheetInfo {
  std::string Name, ACBFileName, AWBFileName;  // the last one is empty where it has none
  std::vector<CueInfo> Cues;

  // A list of sheets. Throws std::runtime_error where that breaks off.
  static std::vector<CueSheetInfo> ReadACBInfo(std::istream& reader);
};

// One sheet of the manager, loaded or not, with the handles that wait for it and those that keep it.
class RuntimeCueSheet {
 public:
  explicit RuntimeCueSheet(const std::string& name) : RuntimeCueSheet(CueSheetInfo{name, name + ".acb", name + ".awb"}) {}
  explicit RuntimeCueSheet(const CueSheetInfo& info)
      : ACBFileName(info.ACBFileName), AWBFileName(info.AWBFileName), m_Name(info.Name) {}
  // Where a raw file lies, as the host's sound wants it; empty for one that no provider knows.
  static std::string PathOf(const std::string& fileName);

  std::string ACBFileName, AWBFileName;

  const std::string& Name() const { return m_Name; }
  host::CueSheet* CriAtomCueSheet() const { return criAtomCueSheet.get(); }
  std::shared_ptr<const host::SoundBank> ACB() const { return criAtomCueSheet ? criAtomCueSheet->Bank() : nullptr; }
  host::CueSheet::Status state() const { return criAtomCueSheet ? criAtomCueSheet->LoaderStatus() : host::CueSheet::Status::Stop; }
  bool IsCriCueSheetReady() const { return state() == host::CueSheet::Status::Complete; }
  bool CanFree() const { return m_playingHandle.empty(); }
  bool HasCue(std::string_view cueName) const { return ACB() && ACB()->Find(cueName); }

  bool StartLoadCriAtomCueSheet();
  bool TryPrepareCueSheet() { return criAtomCueSheet || StartLoadCriAtomCueSheet(); }
  void FreeContent();
  void Release() { FreeContent(); }

  void AddPendingPlayHandle(VlkCriWarePlaybackHandle* handle);
  void RegistPlayingHandle(VlkCriWarePlaybackHandle* handle);
  void UnregistPlayingHandle(VlkCriWarePlaybackHandle* handle);
  // Starts the waiting handles once it has loaded; ends them where it can't be.
  void Update();

 private:
  std::string m_Name;
  std::shared_ptr<host::CueSheet> criAtomCueSheet;
  std::vector<VlkCriWarePlaybackHandle*> m_pendingPlayRequest, m_playingHandle;
  bool faultLogged_ = false;
};

}  // namespace Velkin::Criware
