/*
 * Works out the percentage of a download from byte sums that others fill in, and formats it.
 * MirrorData copies the sums and results together, so the mirrored figures belong to one moment.
 */
#include "resources/ProgressInfo.h"

#include "host/base/Format.h"

namespace Velkin::Resources {

// What was there before is taken off both sides: with 1000 bytes in all, 600 present and 200 of
// them from before, it is 400 * 100 / 800 = 50.
float ProgressInfo::Progress() const {
  int64_t total = TotalBytesAll - AlreadyDownloadSize;
  return total == 0 ? 100 : float(CurrentBytesAll - AlreadyDownloadSize) * 100 / float(total);
}

std::string ProgressInfo::ProgressStr() const { return host::ToText(Progress(), "F2") + "%"; }

void ProgressInfo::MirrorData() {
  MirrorTotalBytesAll = TotalBytesAll;
  MirrorCurrentBytesAll = CurrentBytesAll;
  MirrorAlreadyDownloadSize = AlreadyDownloadSize;
  mirrorProgress_ = Progress();
  mirrorProgressStr_ = ProgressStr();
}

std::string ProgressInfo::PrintInfo() const {
  // Whole division, so anything below one MB prints as 0.
  constexpr int64_t MB = 1 << 20;
  return Format("TotalBytes = {0} CurrentBytes={1} ", TotalBytes / MB, CurrentBytes / MB) +
         Format("TotalBytesAll = {0}  CurrentBytesAll = {1}", TotalBytesAll / MB, CurrentBytesAll / MB) +
         Format("AlreadyDownloadSize = {0}", AlreadyDownloadSize / MB) +
         Format("MirrorTotalBytesAll = {0} MirrorCurrentBytesAll = {1}", MirrorTotalBytesAll / MB, MirrorCurrentBytesAll / MB) +
         Format("MirrorAlreadyDownloadSize = {0}", MirrorAlreadyDownloadSize / MB);
}

}  // namespace Velkin::Resources
