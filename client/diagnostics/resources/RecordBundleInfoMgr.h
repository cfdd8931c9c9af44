#pragma once
// Records which bundles, sounds and movies the game loads, when, and how large they are. It hears of bundles only through
// AddLoadBundle. Main thread only.
#include <iosfwd>
#include <map>
#include <set>
#include <string>
#include <vector>

namespace SlgGame {

struct RecordInfo {
  float LoadTime = 0;  // seconds since the start
  std::string BundleName, FileName;
  float Size = 0;  // MB
  std::string ProviderName;
};

class RecordBundleInfoMgr {
 public:
  static constexpr std::string_view BUNDLE_INFO_PREFIX = "&BundleInfo%";

  static std::vector<RecordInfo> RecordInfoList;
  static std::set<std::string> RecordKeySet;
  static std::map<std::string, std::set<std::string>> RecordProviderDic;  // outlasts ClearInfo
  static std::map<std::string, float> BundleSizeDic;
  static std::map<std::string, std::string> BundleNameDic;
  static float TotalSize;

  // The folder of "bundlemap.map.txt".
  static const std::string& BundleResPath();
  static void BundleResPath(std::string path);

  static void StartRecord();
  static void ClearInfo();
  static void AddLoadBundle(const std::string& bundleName, const std::string& assetProviderName);
  static void OnPlayCriSoundFileAction(const std::string& criFileName, int type);

  // Only while no sizes are known.
  static void InitBundleInfo(const std::string& filePath);
  static void ReadFrom(std::istream& reader);

  // Both throw where they can't write. The record goes to "DumpSimpleInfo" in the local storage.
  static void PrintRecord();
  // A list for each provider; among the packaged assets where the path is empty.
  static void PrintLoadBundleInfo(const std::string& path);
};

}  // namespace SlgGame
