/*
 * Tests the base helpers: handler lists, formats, text, hashes, Base64, number conversions and the
 * clock. The tests of Action and Func use handlers that append what they hear to a string, so that
 * one comparison covers both the calls and their order. The clock is shared by the whole process:
 * its tests begin and end with DriveByHand, which puts time, scale and frame count back.
 */
#include "host/base/Action.h"
#include "host/base/Base64.h"
#include "host/base/Clock.h"
#include "host/base/Format.h"
#include "host/base/Md5.h"
#include "host/base/Numbers.h"
#include "host/base/Sleep.h"
#include "host/base/Text.h"
#include "host/testing/Wait.h"

using namespace host;

namespace {

struct Listener : Tracked {
  std::string heard;
  void Hear(int value) { heard += std::to_string(value); }
  void Other(int value) { heard += "o"; }
};

TEST(Action, HandlersAreComparedByObjectAndFunction) {
  Listener a, b;
  Action<int> action;
  action += {&a, &Listener::Hear};
  action += {&b, &Listener::Hear};
  action += {&a, &Listener::Hear};
  // This pair was never added, so nothing is taken away.
  action -= {&a, &Listener::Other};
  action -= {&a, &Listener::Hear};  // the last equal one
  action(1);
  EXPECT_EQ(a.heard + "/" + b.heard, "1/1");

  auto gone = std::make_unique<Listener>();
  action += {gone.get(), &Listener::Hear};
  // The list still holds a handler whose object is gone: the call has to pass over it and still
  // reach b.
  gone.reset();
  action(2);
  EXPECT_EQ(b.heard, "12");

  Func<void, int> lambda = [&](int) { a.heard += "L"; };
  action += lambda;
  action += [&](int) { a.heard += "M"; };
  // Finds the entry by the Func it was added from; the other lambda stays.
  action -= lambda;
  action(3);
  EXPECT_EQ(a.heard, "123M");
}

TEST(Action, ChangesDuringACallCountFromTheNextOne) {
  std::string log;
  Action<> action;
  Func<void> second = [&] { log += "2"; };
  action += [&] {
    log += "1";
    // The running call still reaches second, but not the handler added below: the log is 12,
    // neither 1 nor 123.
    action -= second;
    action += [&] { log += "3"; };
  };
  action += second;
  action();
  EXPECT_EQ(log, "12");
  action = nullptr;
  EXPECT_FALSE(action);
  action += [&] {
    // The list is emptied while one of its handlers runs. The exception still reaches the caller,
    // and second adds nothing to the log.
    action = nullptr;
    throw std::runtime_error("stop");
  };
  action += second;
  EXPECT_THROW(action(), std::runtime_error);
  EXPECT_EQ(log, "12");
}

TEST(Func, KeepsItsCapturesWhenItChangesItsOwnSlot) {
  const std::string text = "longer than what fits into a string itself";
  std::string heard;
  Func<void> slot;
  slot = [&, text] {
    // Drops the very function that is running; its own copy of text must still be readable
    // afterwards.
    slot = nullptr;
    heard = text;
  };
  slot();
  EXPECT_EQ(heard, text);
  EXPECT_FALSE(slot);
}

TEST(Format, CompositeFormats) {
  // Rounding goes by the stored value: 2.675 is slightly less as a double and gives 2.67, while
  // -0.04 becomes 0.0 without a minus. INT64_MAX keeps all its digits, which a detour through
  // double would lose, and int8_t(-1) is written in its own width, as FF.
  struct {
    std::string got, expected;
  } cases[] = {
      {Format("{0:D2}:{1:D2}", 5, 123), "05:123"},
      {Format("{{{0}}} {1}", true, "x"), "{True} x"},
      {Format("{0:F2} {0:F0} {1:F1}", 2.675, -0.04f), "2.67 3 0.0"},
      {Format("{0} {1} {2} {3}", 0.1f, 1e20, 100000.5, 1e-6), "0.1 1E+20 100000.5 1E-06"},
      {Format("{0:N0} {1:N2} {2:#,##0}", 1234567, -1234.5, 1000), "1,234,567 -1,234.50 1,000"},
      {Format("{0:N0} {0:F1}", INT64_MAX), "9,223,372,036,854,775,807 9223372036854775807.0"},
      {Format("{0:X} {0:x4} {1:X2}", 255, int8_t(-1)), "FF 00ff FF"},
      {Format("{0:0.##} {1:0.00} {2:000}", 1.5, 2, 7), "1.5 2.00 007"},
      {Format("[{0,4}|{0,-4}]", 42), "[  42|42  ]"},
      {Format("{0:P1}", 0.256), "25.6 %"},
  };
  for (auto& [got, expected] : cases) EXPECT_EQ(got, expected);
  EXPECT_THROW(Format("{1}", 1), std::invalid_argument);
  EXPECT_THROW(Format("{0", 1), std::invalid_argument);
}

TEST(Text, CountsUtf16Units) {
  std::string text = "a城🏰b";
  EXPECT_EQ(Utf16Length(text), 5u);
  // The units are 1 + 1 + 2 + 1. The third would be half of a surrogate pair, so the whole
  // character is left out.
  EXPECT_EQ(Utf16Left(text, 3), "a城");
  EXPECT_EQ(ToUtf8(ToUtf16(text)), text);
  // An overlong form of zero is not valid UTF-8: each of its two bytes becomes a replacement
  // character.
  EXPECT_EQ(ToUtf8(ToUtf16("\xC0\x80z")), "\uFFFD\uFFFDz");
}

TEST(Text, SplitsAndReadsNumbers) {
  EXPECT_EQ(Split("a,,b", ","), (std::vector<std::string_view>{"a", "", "b"}));
  EXPECT_EQ(Split("", ",").size(), 1u);
  EXPECT_EQ(ParseNumber<int>(" +42\n"), 42);
  EXPECT_EQ(ParseNumber<float>("-1.5e1"), -15.0f);
  // The last text is one more than INT32_MAX.
  for (const char* text : {"", " ", "4x", "+-4", "4 2", "2147483648"}) EXPECT_FALSE(ParseNumber<int>(text)) << text;
}

TEST(Md5, OfTextsAndStreams) {
  EXPECT_EQ(Md5Text("abc"), "900150983cd24fb0d6963f7d28e17f72");
  // One question mark for each character, though these take two and three bytes in UTF-8.
  EXPECT_EQ(Md5OfAscii("é城"), Md5Text("??"));
  std::string large(200'000, 'x');
  std::istringstream stream("skip" + large);
  // The hash covers what follows the stream's position, so "skip" must not count.
  stream.seekg(4);
  EXPECT_EQ(Md5Text(stream), Md5Text(large));
}

TEST(Base64, TakesWholeTextsOnly) {
  for (const char* text : {"", "a", "ab", "abc"}) EXPECT_EQ(FromBase64(ToBase64(text)), text);
  // Wrong lengths, too much padding, padding before the end, blanks and a foreign character.
  for (const char* text : {"A", "A===", "====", "AA==AAAA", "=AAA", "AA=A", "AA==\n\n\n\n", "AAAA    ", "A*AA"})
    EXPECT_THROW(FromBase64(text), std::invalid_argument) << text;
}

TEST(Numbers, NothingIsUndefined) {
  EXPECT_EQ(WrapAdd(INT32_MAX, 1), INT32_MIN);
  // The product is 2 to the 40th, whose lower 32 bits are all zero.
  EXPECT_EQ(WrapMul(int32_t(1) << 20, int32_t(1) << 20), 0);
  EXPECT_EQ(Truncate(-2.9), -2);
  EXPECT_EQ(Truncate(1e20), INT32_MAX);
  EXPECT_EQ(Truncate(std::nan("")), 0);
  // A tie goes to the even neighbour.
  EXPECT_EQ(RoundToInt(2.5), 2);
}

TEST(Clock, AMaterialKnowsADayLongHowLongAgoItsEffectBegan) {
  auto playUntil = [](double seconds) {
    while (Clock::Time() < seconds) {
      // Stays below the third of a second to which NextFrame limits a frame, so each one adds the
      // full 0.3 * 100 = 30 scaled seconds.
      Clock::Advance(0.3);
      Clock::NextFrame();
    }
  };
  Clock::DriveByHand();
  Clock::TimeScale(100);
  playUntil(30'000);
  double began = Clock::Time(), seen = Clock::ShaderTime();
  // Still below 142,000, half the period of ShaderTime, so its value has not jumped in between.
  playUntil(90'000);
  EXPECT_NEAR(Clock::ShaderTime() - seen, Clock::Time() - began, 0.1);
  Clock::DriveByHand();
}

TEST(Clock, WhoSleepsWakesAsItIsDrivenOn) {
  Clock::DriveByHand();
  std::atomic<bool> woken{false};
  std::thread sleeper([&] {
    Sleep(std::chrono::minutes(2));
    woken = true;
  });
  // The sleeper counts its two minutes from when it starts, perhaps after some of these steps, so
  // the clock is driven on until it wakes.
  EXPECT_TRUE(WaitFor([&] {
    Clock::Advance(60);
    return woken.load();
  }));
  // Needed even if the wait failed: destroying a thread that was not joined ends the program.
  sleeper.join();
  Clock::DriveByHand();
}

}  // namespace
