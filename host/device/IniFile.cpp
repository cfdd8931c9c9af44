/*
 * Reads or writes a single value of an ini file through SimpleIni. Nothing is kept between calls:
 * Write loads the text, changes one entry and saves the whole.
 */
#include "host/device/IniFile.h"

#define SI_NO_CONVERSION  // our texts are UTF-8 as they are
#include <SimpleIni.h>

#include <filesystem>

#include "host/base/Files.h"

namespace host {

std::optional<std::string> IniFile::Read(const std::string& path, const std::string& section, const std::string& key) {
  CSimpleIniA ini;
  const char* value = ini.LoadFile(path.c_str()) < 0 ? nullptr : ini.GetValue(section.c_str(), key.c_str());
  return value ? std::optional<std::string>(value) : std::nullopt;
}

bool IniFile::Write(const std::string& path, const std::string& section, const std::string& key, const std::string& value) try {
  // With a line end in it, the value "1\nb=2" would read back as two keys.
  if ((section + key + value).find_first_of("\r\n") != std::string::npos) return false;
  CSimpleIniA ini;
  ini.SetSpaces(false);
  // A missing file starts empty; one that can't be parsed is left untouched.
  if (std::filesystem::exists(path) && ini.LoadData(ReadFile(path)) < 0) return false;
  std::string text;
  if (ini.SetValue(section.c_str(), key.c_str(), value.c_str()) < 0 || ini.Save(text) < 0) return false;
  WriteFile(path, text);
  return true;
} catch (const std::runtime_error&) {
  return false;
}

}  // namespace host
