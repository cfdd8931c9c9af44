/*
 * Starts the phone's picker and takes its answer back as a named message, which OnMessage turns
 * into a call of Completed or Failed.
 */
#include "platform/media/ImagePicker.h"

#include "host/base/Log.h"
#include "host/phone/Java.h"
#include "host/phone/ObjectMessages.h"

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

void ImagePicker::OnMessage(std::string_view name, const std::any& value) {
  // Given a pointer, any_cast returns null instead of throwing, so a value that isn't a
  // std::string is dropped silently, like a message of another name.
  auto* text = std::any_cast<std::string>(&value);
  if (text && name == "OnComplete") OnComplete(*text);
  if (text && name == "OnFailure") OnFailure(*text);
}

}  // namespace ZarnThird
