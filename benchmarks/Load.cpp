// The whole game against its servers; load/ plays and measures it. The logs stay in build/release/load.
#include <cstdlib>
#include <filesystem>

#include "benchmarks/Bench.h"
#include "host/base/Files.h"
#include "host/base/Format.h"
#include "host/base/Text.h"

// The stop is passed to the script and also names its files: "pace" is read from
// load/pace-figures.txt, and a failure points to load/pace.log. The call blocks until the script
// ends.
static std::string FiguresOf(const std::string& stop) {
  // Drops the program's name and then its folder, so the program has to lie exactly one folder
  // below the build folder.
  const auto built = std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path();
  const std::string folder = built / "load";
  const std::string command =
      host::Format("TOUR=load '{0}/../../sample/play' '{0}' --tour '{1}' {2} >/dev/null", built.string(), folder, stop);
  if (std::system(command.c_str())) return "FAILED: see " + folder + "/" + stop + ".log";
  std::string lines;
  const std::string figures = host::ReadFile(folder + "/" + stop + "-figures.txt");
  // Only lines with a tab count as figures: what precedes the first tab is padded to 70
  // characters, the rest follows.
  for (std::string_view line : host::Split(figures, "\n"))
    if (const size_t tab = line.find('\t'); tab != line.npos)
      lines += host::Format("\n  {0,-70} {1}", line.substr(0, tab), line.substr(tab + 1));
  return lines;
}

FACT("under load: the whole game against its server, without rasterising") { return FiguresOf("throng"); }
FACT("without a GPU: the usual map at 1280 x 720 (aim 30 frames a second)") { return FiguresOf("pace"); }
