/*
 * Reads the binary list of cue sheets, and takes a single sheet from its file names through
 * loading to the start of its waiting handles. Loading runs on its own, and Update, called in each
 * late pass, looks at its state: it starts the pending handles when the sheet is ready, or stops
 * the registered ones when it failed. The handle lists hold plain pointers that the manager must
 * take out before a handle dies.
 */
#include "audio/manager/RuntimeCueSheet.h"

#include <istream>

#include "audio/manager/CriwareAudioManager.h"
#include "audio/manager/VlkCriWarePlaybackHandle.h"
#include "engine/core/VlkRoot.h"
#include "resources/TheResources.h"

namespace Velkin::Criware {
namespace {

uint32_t Byte(std::istream& reader) {
  int byte = reader.get();
  if (byte < 0) throw std::runtime_error("The list of cue sheets breaks off");
  return uint32_t(byte);
}

// Lowest byte first: 44, 1, 0, 0 gives 44 + 256 = 300.
int32_t Number(std::istream& reader) {
  uint32_t number = 0;
  for (int shift = 0; shift < 32; shift += 8) number |= Byte(reader) << shift;
  return int32_t(number);
}

// Behind its length, which comes in groups of 7 bits.
std::string Text(std::istream& reader) {
  // The top bit of a byte says that another follows, up to five in all: 172, 2 gives 44 + (2 << 7)
  // = 300.
  uint64_t length = 0;
  uint32_t byte = 128;
  for (uint32_t shift = 0; byte & 128 && shift < 35; shift += 7) {
    byte = Byte(reader);
    length |= uint64_t(byte & 127) << shift;
  }
  // Grows with the bytes that are really there, so a broken length ends in Byte's exception and
  // not in one huge allocation.
  std::string text;
  while (text.size() < length) text += char(Byte(reader));
  return text;
}

void AddOnce(std::vector<VlkCriWarePlaybackHandle*>& set, VlkCriWarePlaybackHandle* handle) {
  if (std::ranges::find(set, handle) == set.end()) set.push_back(handle);
}

}  // namespace

std::vector<CueSheetInfo> CueSheetInfo::ReadACBInfo(std::istream& reader) {
  std::vector<CueSheetInfo> sheets;
  for (int32_t count = Number(reader); count > 0; --count) {
    // Braces make the two reads run from left to right, as the stream needs; a call's parentheses
    // wouldn't promise that.
    CueSheetInfo& sheet = sheets.emplace_back(CueSheetInfo{Text(reader), Text(reader)});
    if (Byte(reader)) sheet.AWBFileName = Text(reader);
    for (int32_t cues = Number(reader); cues > 0; --cues) sheet.Cues.push_back({Text(reader), Number(reader)});
  }
  return sheets;
}

std::string RuntimeCueSheet::PathOf(const std::string& fileName) {
  auto* resources = Resources::TheResources();
  return resources && !fileName.empty() ? CriwareAudioManager::StripStreamingAssetPath(resources->GetRawFilePath(fileName)) : "";
}

bool RuntimeCueSheet::StartLoadCriAtomCueSheet() {
  std::string acb = PathOf(ACBFileName);
  // Only the ACB file is required; a missing AWB goes on as an empty path.
  if (acb.empty()) return false;
  criAtomCueSheet = host::CueSheet::AddAsync(m_Name, acb, PathOf(AWBFileName));
  return true;
}

void RuntimeCueSheet::FreeContent() {
  // Clearing the pointer first makes a second call do nothing.
  if (std::exchange(criAtomCueSheet, nullptr)) host::CueSheet::Remove(m_Name);
}

void RuntimeCueSheet::AddPendingPlayHandle(VlkCriWarePlaybackHandle* handle) { AddOnce(m_pendingPlayRequest, handle); }
void RuntimeCueSheet::RegistPlayingHandle(VlkCriWarePlaybackHandle* handle) { AddOnce(m_playingHandle, handle); }

void RuntimeCueSheet::UnregistPlayingHandle(VlkCriWarePlaybackHandle* handle) {
  std::erase(m_playingHandle, handle);
  // A handle may end before its sheet is ready, and Update would otherwise start one that is gone.
  std::erase(m_pendingPlayRequest, handle);
}

void RuntimeCueSheet::Update() {
  if (state() == host::CueSheet::Status::Error) {
    // Logged once per run of failures; a successful load arms it again. It must come before
    // FreeContent, which clears the pointer that Fault is read from.
    if (!std::exchange(faultLogged_, true))
      Vlk::Root()->LogError("The cue sheet {0} can't be loaded: {1}", {m_Name, criAtomCueSheet->Fault()});
    for (VlkCriWarePlaybackHandle* handle : m_playingHandle) handle->Stop();
    FreeContent();  // its files may still be on their way: the next request tries again
  } else if (IsCriCueSheetReady()) {
    faultLogged_ = false;
    for (VlkCriWarePlaybackHandle* handle : m_pendingPlayRequest) handle->Initialize(*this);
    m_pendingPlayRequest.clear();
  }
}

}  // namespace Velkin::Criware
