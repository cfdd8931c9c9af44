#pragma once
// One report of a resource check, as a text or a CSV file. Lines that can't be read are logged and skipped.
#include <tsl/ordered_map.h>

#include <span>
#include <string>
#include <vector>

#include "host/base/Action.h"

struct ReportSubData {
  std::string Key, Value;
};

enum class EFileType : int32_t { TXT, CSV };
enum class EReportType : int32_t {
  None,
  SceneHideGameObject,
  SceneTexture,
  SceneNoUseRes,
  SceneShareRes,
  FBX,
  FBX_Skin,
  FBX_Ani,
  Texture
};

class ResourceReportData {
 public:
  ResourceReportData() = default;
  explicit ResourceReportData(const std::string& path);

  EFileType eFileType = EFileType::TXT;
  std::string FileName, ReadPath;
  std::string WritePath = "ResCheckResult";          // among the packaged assets
  tsl::ordered_map<std::string, std::string> datas;  // to be written
  EReportType EType = EReportType::None;
  std::string Title, Time, Tips;
  Func<float, const ReportSubData&> OrderFun;
  std::vector<ReportSubData> reportDataList;  // as read

  float GetOrderValue(const ReportSubData& entry) const { return OrderFun ? OrderFun(entry) : 0; }
  // A key that is there already gets the value appended.
  void AddData(const std::string& key, const std::string& value);
  // By the number behind the last "-", the largest first.
  static int SceneShareResSort(const std::string& a, const std::string& b);

  // As text, and as CSV. Both throw where they can't write.
  void Write() const;
  void Write(const std::string& data) const;

 private:
  void ReadType(std::string_view line);
  void ReadText(std::span<const std::string_view> lines);
  void Complain(std::string_view problem) const;
  void WriteFile(const std::string& content) const;
};
