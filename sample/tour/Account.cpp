/*
 * Plays the account showcase with a phone whose answers the test writes itself: login, e-mail
 * binding, two ways of paying, and a gift code. Each handler notes the call and sends back the
 * callback that the game waits for; the test then compares the noted calls with the exact text it
 * expects. A listener gathers the console all the while, so that the end can prove that the
 * secrets used on the way were not logged.
 */
#include "platform/desktop/BrevonSdkPay.h"
#include "platform/desktop/Tools.h"
#include "sample/tour/frame/Tour.h"

namespace {

constexpr char kScreen[] = "UI-Account.prefab";

// It listens for as long as it lives, so it is made first in the stop and hears all that follows.
struct Log : host::Tracked {
  Log() { host::Console::Listen({this, &Log::Hear}); }
  ~Log() { host::Console::Unlisten({this, &Log::Hear}); }
  void Hear(const std::string& line, const std::string&, host::LogType) { text += line + "\n"; }
  std::string text;
};

}  // namespace

STOP(account, "logging in, binding an e-mail, paying by a code, a gift") {
  Log log;
  tour.ForceDebugMode();  // in which the most is logged
  std::string calls, funnel;
  // Every call becomes one line of the method and its arguments, each after a space. The answer
  // gets the first argument, or an empty text if there is none. Method and answer are copied,
  // since the handler outlives this call; the arguments must be strings, or std::get throws.
  auto record = [&](const std::string& method, std::function<void(const std::string& first)> answer) {
    tour.phone.On(method, [&calls, method, answer](const host::JavaArgs& args) {
      calls += method;
      for (const host::JavaArg& arg : args) calls += " " + std::get<std::string>(arg);
      calls += "\n";
      answer(args.empty() ? "" : std::get<std::string>(args[0]));
      return "";
    });
  };
  // The exchange empties the notes, so each check sees only the calls since the one before, and a
  // surplus call fails it.
  auto asked = [&](const std::string& wanted) { tour.Check(std::exchange(calls, "") == wanted, "the phone is asked " + wanted); };
  auto type = [&](const char* field, const char* text) {
    tour.Tap(kScreen, field);
    tour.Type(text);
  };
  tour.phone.On("Brevon_SendGameInfoLog", [&](const host::JavaArgs& args) {
    funnel += std::get<std::string>(args.at(2));
    return "";
  });
  tour.OpenShowcase("Account");
  size_t reached = 0;
  // The search goes on from the last event found, so they must come in this order; after a missing
  // one the rest fail too.
  for (const char* step : {"gameLaunch", "vlkActivatingComplete", "vmsAccessComplete", "gameStartUp", "scriptRuntimeComplete"})
    tour.Check((reached = funnel.find(step, reached)) != funnel.npos, std::string("the launch has told of ") + step);

  record("Brevon_Login",
         [&](auto&) { tour.phone.Send("Callback_Brevon_Login", R"({"success":"1","userId":"7","token":"hush-token"})"); });
  tour.TapText("Log in");
  tour.UntilShown("Logged in as 7");
  asked("Brevon_Login\n");

  record("Brevon_Channel_Spreads",
         [&](auto& function) { tour.phone.Send("Callback_" + function.substr(4), R"({"success":"1"})"); });
  type("Box/Mail/Input", "rowan@example.org");
  tour.TapText("Bind");
  tour.UntilShown("Bound");
  asked(R"(Brevon_Channel_Spreads API_sendEmailCode {"email":"rowan@example.org","usage":"bind"}
Brevon_Channel_Spreads API_bindEmailAccount {"emailName":"rowan@example.org","pwd":"open sesame","code":"246810"}
)");

  // The path starts from the running program's own folder, so the working directory doesn't
  // matter.
  auto made = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "../../made";
  record("Brevon_Pay", [&](auto&) {
    tour.phone.Send("Callback_ShowUI",
                    Utils::ToJson({{"usage", "ui_channel_pay"},
                                   {"propName", "Gems"},
                                   {"propCount", 60},
                                   {"chargeCash", 99},
                                   {"propDes", "A pouch of gems"},
                                   {"orderId", "hush-4711"},
                                   {"qrcode", ToolsTexture2d::Texture2dToBase64(made / "account/web/code.png")}}));
  });
  tour.Announce("---->***");
  tour.TapText("Buy 60");
  tour.UntilShown("Price: 99");
  tour.Check(tour.Shows("hush-4711"), "the dialog names the order");
  // The two spaces before the braces are an empty argument.
  asked("Brevon_Pay gems_60 99 USD Gems 60 A pouch of gems  {}\n");
  tour.Picture("pay");
  // The success is sent only now, so that the dialog with price and order can be checked first.
  tour.phone.Send("Callback_Brevon_Pay", R"({"success":"1","orderId":"hush-4711"})");
  tour.TapText("Close");
  tour.UntilShown("60 gems");
  tour.TapText("Pay by code");
  tour.Until("the shop's code has come",
             [] { return BrevonSdkPay::Instance()->ui && BrevonSdkPay::Instance()->ui->PayImg->Sprite(); });
  tour.TapText("Close");

  record("Brevon_GiftExchange", [&](auto&) { tour.phone.Send("Callback_GiftExchange", R"({"success":"1"})"); });
  tour.Announce("SDKGiftExchange");
  type("Box/Gift/Input", "hush-gift");
  tour.TapText("Redeem");
  tour.UntilShown("Redeemed");
  asked("Brevon_GiftExchange hush-gift  {}\n");

  tour.TapText("Ask");
  tour.UntilShown("There is news");
  tour.Picture("done");
  tour.LeaveShowcase();
  tour.End();  // what the phone calls lives here
  // The token, the order and the gift code all begin with hush, so one word looks for all three.
  for (const char* secret : {"hush", "open sesame", "246810"})
    tour.Check(log.text.find(secret) == log.text.npos, "the log holds no secret");
}
