/*
 * Indents JSON by four spaces and gives the text back unchanged where that fails.
 */
#include "net/http/JsonUtil.h"

#include <nlohmann/json.hpp>

#include "host/assets/Nesting.h"
#include "host/base/Log.h"

namespace SlgGame {

std::string JsonUtil::FormatToJson(const std::string& text) {
  if (host::IsNestedTooDeeply(text)) return text;
  try {
    // The ordered kind keeps the keys as the text has them; plain json would sort them.
    auto json = nlohmann::ordered_json::parse(text);
    return json.is_null() ? text : json.dump(4);
  } catch (const nlohmann::json::exception&) {
    host::Console::Write(host::LogType::Warning, "[JsonUtil]:::此消息转换Json格式失败" + text);
    return text;
  }
}

}  // namespace SlgGame
