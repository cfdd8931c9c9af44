/*
 * Lists a batch as text with CRLF line ends: name, comment and hotkey, then a line per command,
 * where every parameter ends in a comma.
 */
#include "diagnostics/debug/PreEditGMBatch.h"

namespace SlgGame {

REGISTER(PreEditGMBatch);
REGISTER(PreEditGMBatchDatas);

std::string PreEditGMBatch::ToString() const {
  std::string text = "cmd:" + name + "\r\ncomment:" + comment + "\r\nhotkey:" + hotkey + "\r\n";
  for (const PreEditGMs& command : cmdList) {
    text += "cmd:" + command.cmd;
    for (const PreEditGMPara& para : command.paraList) text += " " + para.key + "=" + para.value + ",";
    text += "\r\n";
  }
  return text;
}

}  // namespace SlgGame
