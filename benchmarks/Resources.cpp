#include "benchmarks/Bench.h"
#include "host/assets/AssetBundle.h"
#include "host/assets/Pack.h"
#include "host/base/Base64.h"
#include "host/base/Clock.h"
#include "host/base/Format.h"
#include "host/base/MainThread.h"
#include "resources/bundles/BaseAssetProvider.h"
#include "resources/manager/AssetBundleCache.h"
#include "resources/manager/FreeAssetsManager.h"
#include "resources/manager/StandardResourceManager.h"

using namespace Velkin::Resources;
using namespace Velkin::Resources::Standard;

namespace {

std::string MapText() {
  std::string lines, block;
  auto names = [&](int count, const std::string& name) {
    // Counts are written as the four raw bytes of an int, in the machine's own order, and
    // PlainRead copies them back the same way.
    block.append(reinterpret_cast<const char*>(&count), 4);
    for (int i = 0; i < count; ++i) {
      std::string one = name + std::to_string(i) + ".prefab";
      // The length takes one byte, so a name must stay below 256 characters.
      block += char(one.size());
      block += one;
    }
  };
  for (int i = 0; i < 20'000; ++i) {
    std::string name = "map_building_" + std::to_string(i);
    lines += name + ":" + name + "_1a2b3c4d.bundle:" + std::to_string(i * 37) + ":5d41402abc4b2a76b9719d911017c592:0:0\n";
    // Assets come before dependencies, entry by entry. Entry 10 has 2 assets and 1 dependency;
    // some entries have none of either.
    names(i % 8, name);
    names(i % 3, "shared_material_");
  }
  return lines + "&BundleInfo%:" + host::ToBase64(block);
}

// What one would write by hand for a file that is always right.
std::vector<VlkBundleMapItem> PlainRead(std::string_view text) {
  std::vector<VlkBundleMapItem> items;
  const char* at = text.data();
  // Returns the text up to the separator and steps over it. The end of the text isn't checked, so
  // the separator must be there.
  auto field = [&](char end) {
    const char* from = at;
    while (*at != end) ++at;
    return std::string_view(from, size_t(at++ - from));
  };
  while (*at != '&') {
    VlkBundleMapItem& item = items.emplace_back();
    item.Name = field(':');
    item.FinalName = field(':');
    item.Size = std::stoi(std::string(field(':')));
    item.MD5 = field(':');
    item.IsRaw = field(':') == "1";
    item.BundleType = EBundleType(std::stoi(std::string(field('\n'))));
  }
  // at stands on the '&', and "&BundleInfo%:" is 13 characters long; the rest is Base64.
  std::string block = host::FromBase64({at + 13, text.data() + text.size()});
  at = block.data();
  auto names = [&](std::vector<std::string>& to) {
    int32_t count;
    // Names of any length come before a count, so it may be unaligned and is copied instead of
    // read through a pointer.
    std::memcpy(&count, at, 4);
    at += 4;
    to.reserve(size_t(count));
    for (; count > 0; --count) {
      // Through uint8_t, or a length above 127 could turn negative where char is signed.
      size_t length = uint8_t(*at++);
      to.emplace_back(at, length);
      at += length;
    }
  };
  for (VlkBundleMapItem& item : items) {
    names(item.Assets);
    names(item.Dependencies);
  }
  return items;
}

// Seconds that this thread ran: others on the machine don't count.
double ThreadTime() {
  timespec time;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

// A bundle that is open but holds nothing, so that only the bookkeeping of cache and assets is
// timed.
struct NoBundle : IAssetBundle {
  std::shared_ptr<host::AssetRequest> LoadAsset(const std::string&, const Type&, int) override { return nullptr; }
  host::Object* LoadAssetSync(const std::string&, const Type&) override { return nullptr; }
  bool IsOpen() const override { return true; }
  void UnloadAsset(const std::string&) override {}
  void Unload(bool) override {}
};

// Seconds for closing so many bundles while 20,000 assets are free.
double TimeOfRelease(int count) {
  constexpr int free = 20'000;
  AssetBundleCache cache;
  FreeAssetsManager assets(cache);
  for (int i = 0; i < free; ++i) {
    VlkBundleMapItem item{"bundle" + std::to_string(i), "", 1000};
    auto bundle = std::make_shared<VlkBundleResource>(cache, std::make_shared<VlkBundleInfo>(nullptr, item, ""),
                                                      std::make_shared<NoBundle>());
    cache.CacheAssetBundle(bundle);
    auto asset = bundle->AddAsset("asset", nullptr, assets);
    // Taking and giving back the only reference leaves the asset unused, which makes its bundle a
    // candidate for closing.
    asset->RetainReference();
    asset->ReleaseReference();
  }
  assets.ReleaseAssetDelay = 0;
  // Each bundle counts 1,000. For 100 of 20,000 the limit is 19,900,001: after 99 closings
  // 19,901,000 is still above it, after 100 there are 19,900,000. The 1 makes the number exact
  // whether or not reaching the limit would be enough.
  cache.PreferedCacheSize = cache.CachedSize() - count * 1000 + 1;
  double start = host::Clock::RealTimeNow();
  assets.DoGC(false);
  double time = host::Clock::RealTimeNow() - start;
  // The time means something only if exactly count bundles were closed.
  if (cache.CachedBundleCount() != free - count) throw std::logic_error("Another number was released");
  cache.ClearAll();
  return time;
}

}  // namespace

RATIO("read a bundle map of 20,000 entries / plain loop", 1.5) {
  std::string text = MapText();
  bench.Ours([&] {
    BundleMap map;
    map.ReadFrom(text);
    bench::Keep(map);
  });
  bench.Theirs([&] { bench::Keep(PlainRead(text)); });
}

FACT("the slowest update with 1,000 asset requests waiting (at most 5 ms)") {
  std::vector<host::PackFile> files;
  for (int i = 0; i < 1000; ++i) files.push_back({std::to_string(i) + ".txt", "text"});
  std::string path = std::filesystem::temp_directory_path() / "bench.bundle";
  // The stream is a temporary, so the file is written and closed by the end of this line, before
  // the provider needs it.
  std::ofstream(path, std::ios::binary) << host::PackBundle(files);
  // Derived only to make RegiestBundleMap public, so the map can be given directly.
  struct One : BaseAssetProvider {
    explicit One(const std::string& folder) : BaseAssetProvider(folder, 0) {}
    using BaseAssetProvider::RegiestBundleMap;
  };
  StandardResourceManager manager;
  manager.SetAsyncHighPriorityLoading(false);
  auto provider = std::make_shared<One>(std::filesystem::temp_directory_path());
  VlkBundleMapItem item{"bench", "bench.bundle", 1000};
  for (auto& file : files) item.Assets.push_back(file.name);
  provider->RegiestBundleMap({item});
  manager.RegisterAssetProvider(provider);
  int loaded = 0;
  for (auto& file : files)
    manager.GetAsset<host::Object>(file.name, [&](const std::string&, host::Object* asset) { loaded += asset != nullptr; });
  double slowest = 0;
  int updates = 0;
  // Only assets that arrived are counted, so a failed load would keep this loop running.
  while (loaded < 1000) {
    ++updates;
    host::MainThread::Run();
    // Only Update is timed; callbacks run by MainThread and the pause, which leaves loading some
    // time, stay outside.
    double start = ThreadTime();
    manager.Update();
    slowest = std::max(slowest, ThreadTime() - start);
    std::this_thread::sleep_for(std::chrono::microseconds(200));
  }
  std::filesystem::remove(path);
  return Format("{0:F2} ms   ({1} updates)", slowest * 1000, updates);
}

FACT("closing 1,000 of 20,000 unused bundles, beside closing 100 of them (about 10 times)") {
  double few = 1, many = 1;
  // The least of seven runs is the one least disturbed by other work. Ten times the bundles in
  // about ten times the time means that the cost of each doesn't grow with their number.
  for (int i = 0; i < 7; ++i) {
    few = std::min(few, TimeOfRelease(100));
    many = std::min(many, TimeOfRelease(1000));
  }
  return Format("{0:F2} times   ({1:F0} us)", many / few, many * 1e6);
}
