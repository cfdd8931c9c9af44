// The whole game in a crowded world; load/ plays and measures it. The log stays in build/release/load.
#include <cstdlib>
#include <filesystem>

#include "benchmarks/Bench.h"
#include "host/base/Files.h"
#include "host/base/Format.h"
#include "host/base/Text.h"

FACT("under load: the whole game against its server, without rasterising") {
  const auto built = std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path();
  const std::string folder = built / "load";
  const std::string command =
      host::Format("TOUR=load '{0}/../../sample/play' '{0}' --tour '{1}' throng >/dev/null", built.string(), folder);
  if (std::system(command.c_str())) return "FAILED: see " + folder + "/throng.log";
  std::string lines;
  const std::string figures = host::ReadFile(folder + "/throng-figures.txt");
  for (std::string_view line : host::Split(figures, "\n"))
    if (const size_t tab = line.find('\t'); tab != line.npos)
      lines += host::Format("\n  {0,-70} {1}", line.substr(0, tab), line.substr(tab + 1));
  return lines;
}
