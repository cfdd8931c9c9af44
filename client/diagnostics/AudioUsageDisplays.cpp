/*
 * Draws the state of the audio manager as rows of text, built anew at each drawing. Rows and Row
 * make the texts, and the OnGUI methods place them on a common grid: the pool takes row 0, the cue
 * sheets start at row 1. Each access checks for the manager first, as it may not exist.
 */
#include "diagnostics/AudioUsageDisplays.h"

#include "audio/manager/CriwareAudioManager.h"
#include "host/base/Format.h"
#include "host/device/Screen.h"
#include "host/gui/Gui.h"

namespace Velkin::Criware {
namespace {

constexpr float kMargin = 10, kFontSize = 22, kRowHeight = 26;

// Row 0 starts at 10, row 1 at 36, row 2 at 62.
float TopOf(size_t row) { return kMargin + kRowHeight * float(row); }

void ShowRow(size_t row, const std::string& text) {
  host::Gui::Label({kMargin, TopOf(row), float(host::Screen::Width()), kRowHeight}, text, {1, 0, 0, 1}, kFontSize);
}

size_t SheetCount() { return CriwareAudioManager::Instance() ? CriwareAudioManager::Instance()->RuntimeCueSheets().size() : 0; }

}  // namespace

REGISTER(CueSheetUsageDisplay);
REGISTER(PoolUsageDisplay);

std::vector<std::string> CueSheetUsageDisplay::Rows() {
  std::vector<std::string> rows;
  if (auto* manager = CriwareAudioManager::Instance())
    for (auto& sheet : manager->RuntimeCueSheets())
      rows.push_back(Format("[{0}]    IsCriCueSheetReady:[{1}]  CanFree:[{2}]   ", sheet->Name(), sheet->IsCriCueSheetReady(),
                            sheet->CanFree()));
  return rows;
}

// One row below the last sheet: with 3 sheets it is row 4, at 10 + 4 * 26 = 114, and two rows
// high.
host::Rect CueSheetUsageDisplay::ButtonPlace() { return {kMargin, TopOf(SheetCount() + 1), 160, 2 * kRowHeight}; }

void CueSheetUsageDisplay::OnGUI() {
  // Starts at 1 to leave row 0 to PoolUsageDisplay.
  for (size_t row = 1; const std::string& text : Rows()) ShowRow(row++, text);
  auto* manager = CriwareAudioManager::Instance();
  if (manager && host::Gui::Button(ButtonPlace(), "TryFree", kFontSize)) manager->TryFreeRuntimeCueSheets(int(SheetCount()));
}

std::string PoolUsageDisplay::Row() {
  if (!CriwareAudioManager::Instance()) return "";
  auto* pool = CriwareAudioManager::Instance()->AudioVirtualSourcePool();
  return Format("[{0}]    created:[{1}]  active:[{2}]   inpool:[{3}]", "SourcePool", pool->CountCreate, pool->CountActive(),
                pool->CountInactive());
}

void PoolUsageDisplay::OnGUI() { ShowRow(0, Row()); }

}  // namespace Velkin::Criware
