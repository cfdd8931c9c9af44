#include "platform/media/ImagePicker.h"

#include "host/base/Log.h"
#include "host/phone/Java.h"

namespace ZarnThird {

REGISTER(ImagePicker);

void PickerAndroid::Show(const std::string& title, const std::string& outputFileName) {
  host::Java::Call(PickerClass, "show", {title, outputFileName});
}

void PickerUnsupported::Show(const std::string&, const std::string&) {
  const std::string message = "The image picker is not supported on this platform.";
  host::Console::Write(host::LogType::Error, message);
  host::SendToObject("ImagePicker", "OnFailure", message);
}

void ImagePicker::OnMessage(const std::string& method, const std::string& text) {
  if (method == "OnComplete") OnComplete(text);
  else if (method == "OnFailure") OnFailure(text);
}

}  // namespace ZarnThird
