/*
 * Turns single values into text by short codes, and fills the numbered places of a format string
 * with them. FormatInto walks the format, splits each place into index, width and code, and asks
 * ToText for the value unless the argument is text already. ToText reads a letter and the digits
 * after it and picks a helper; a code of another shape goes to Pattern. The functions share no
 * state, so a result depends on the arguments alone.
 */
#include "host/base/Format.h"

#include <charconv>
#include <cmath>
#include <cstdio>
#include <memory_resource>
#include <stdexcept>

namespace host {
namespace {

std::string Shortest(double value, bool single) {
  if (std::isnan(value)) return "NaN";
  if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
  if (value == 0) return std::signbit(value) ? "-0" : "0";
  // The fewest digits that read back as the same value; exponents only from 1E+15 and below 1E-05 on.
  char buffer[64];
  auto end = single ? std::to_chars(buffer, buffer + 64, float(value), std::chars_format::scientific).ptr
                    : std::to_chars(buffer, buffer + 64, value, std::chars_format::scientific).ptr;
  // to_chars writes no terminating zero, so the digits are copied into a string before atoi reads
  // the exponent.
  std::string text(buffer, end);
  size_t mark = text.find('e');
  int exponent = std::atoi(text.c_str() + mark + 1);
  // 1e15 becomes "1E+15" and 1e7f "1E+07", while 123.0 has exponent 2 and is printed again below
  // without one.
  if (exponent >= (single ? 7 : 15) || exponent < -5) {
    char tail[8];
    std::snprintf(tail, sizeof tail, "E%c%02d", exponent < 0 ? '-' : '+', std::abs(exponent));
    return text.substr(0, mark) + tail;
  }
  end = single ? std::to_chars(buffer, buffer + 64, float(value), std::chars_format::fixed).ptr
               : std::to_chars(buffer, buffer + 64, value, std::chars_format::fixed).ptr;
  return std::string(buffer, end);
}

// Values that are not finite have no decimals and go to Shortest. The cap of 99 keeps the longest
// result, 309 digits before the point with sign and fraction, inside the buffer.
std::string Fixed(double value, int decimals) {
  if (!std::isfinite(value)) return Shortest(value, false);
  char buffer[512];
  int length = std::snprintf(buffer, sizeof buffer, "%.*f", std::min(decimals, 99), value);
  std::string text(buffer, size_t(length));
  // A value that rounds to nothing has no sign.
  if (text[0] == '-' && text.find_first_not_of("-0.") == std::string::npos) text.erase(0, 1);
  return text;
}

// Works from the point, or the end, towards the front, so that earlier insertions don't shift the
// places still to come. "1234567.5" gets a comma at 4, then at 1: "1,234,567.5". A leading minus
// is left out of the count, so "-123" stays as it is.
void Group(std::string& text) {
  size_t end = std::min(text.find('.'), text.size());
  size_t begin = text[0] == '-' ? 1 : 0;
  for (size_t i = end; i > begin + 3;) text.insert(i -= 3, ",");
}

// Unsigned values lie in the signed field with the same bits; without the cast those from 2^63 on
// would come out negative.
double Number(const FormatArg& arg) {
  if (arg.kind == FormatArg::Kind::Uint) return double(uint64_t(arg.integer));
  if (arg.kind == FormatArg::Kind::Int) return double(arg.integer);
  return arg.number;
}

bool IsWhole(const FormatArg& arg) { return arg.kind == FormatArg::Kind::Int || arg.kind == FormatArg::Kind::Uint; }

std::string Whole(const FormatArg& arg) {
  return arg.kind == FormatArg::Kind::Uint ? std::to_string(uint64_t(arg.integer)) : std::to_string(arg.integer);
}

// Whole numbers keep all their digits, also where a double has fewer.
std::string Decimal(const FormatArg& arg, int decimals) {
  if (!IsWhole(arg)) return Fixed(arg.number, decimals);
  // There is nothing to round, so the decimals are just zeros: 5 with two of them is "5.00".
  return Whole(arg) + (decimals > 0 ? "." + std::string(size_t(std::min(decimals, 99)), '0') : "");
}

// Patterns such as "0.00", "#,##0" and "0.#%".
std::string Pattern(const FormatArg& arg, std::string_view code) {
  // `whole` counts the places from the first 0 before the point, `most` the places after it, and
  // `least` those up to the last 0 there. "0.0#" gives 1, 2 and 1; "#,##0" gives 1, 0 and 0.
  int whole = 0, least = 0, most = 0;
  bool grouped = false, afterPoint = false, percent = false;
  size_t first = code.find_first_of("0#."), last = code.find_last_of("0#.");
  // Without any place for a digit the code itself is the result.
  if (first == code.npos) return std::string(code);
  for (char c : code.substr(first, last - first + 1)) {
    if (c == '.') {
      afterPoint = true;
    } else if (c == ',') {
      grouped = true;
    } else if (afterPoint) {
      ++most;
      least = c == '0' ? most : least;
    } else if (c == '0' || whole) {
      ++whole;
    }
  }
  percent = code.find('%') != code.npos;
  const bool keepsAllDigits = IsWhole(arg) && !percent && most == 0;
  std::string text = keepsAllDigits ? Whole(arg) : Fixed(Number(arg) * (percent ? 100 : 1), most);
  if (most) {
    // Only zeros that stand in # places may go. For "0.0#", 1.5 is first "1.50", of which three
    // characters must stay: "1.5". For "0.##", 2.0 shrinks from "2.00" to "2." and then loses the
    // point too.
    size_t keep = text.size() - size_t(most - least);
    while (text.size() > keep && text.back() == '0') text.pop_back();
    if (text.back() == '.') text.pop_back();
  }
  // The sign is taken off so that padding and grouping see digits only, and so that it ends up
  // before any literal text at the front of the pattern.
  bool negative = text[0] == '-';
  if (negative) text.erase(0, 1);
  size_t digits = std::min(text.find('.'), text.size());
  // With no 0 before the point, a lone zero there is not shown: "#.##" makes ".5" of 0.5.
  if (whole == 0 && text[0] == '0' && digits == 1) {
    text.erase(0, 1);
    digits = 0;
  }
  // Padding comes before grouping, so the added zeros are grouped as well.
  if (digits < size_t(whole)) text.insert(0, size_t(whole) - digits, '0');
  if (grouped) Group(text);
  return (negative ? "-" : "") + std::string(code.substr(0, first)) + text + std::string(code.substr(last + 1));
}

void NeedWhole(const FormatArg& arg) {
  if (!IsWhole(arg)) throw std::invalid_argument("Format specifier was invalid.");
}

// With at least so many digits.
std::string Padded(const FormatArg& arg, int digits) {
  std::string text = Whole(arg);
  const size_t sign = text[0] == '-' ? 1 : 0, has = text.size() - sign;
  if (digits > 0 && has < size_t(digits)) text.insert(sign, size_t(digits) - has, '0');
  return text;
}

std::string Hexadecimal(const FormatArg& arg, int digits, bool capitals) {
  auto bits = static_cast<unsigned long long>(arg.integer);
  // Negative numbers were widened to 64 bits; the mask cuts them back to their own size, so a
  // 32-bit -1 gives FFFFFFFF. Eight bytes are left out because a shift by 64 is undefined.
  if (arg.bytes < 8) bits &= (1ull << arg.bytes * 8) - 1;
  char buffer[64];
  int length = std::snprintf(buffer, sizeof buffer, capitals ? "%0*llX" : "%0*llx", std::clamp(digits, 1, 60), bits);
  return std::string(buffer, size_t(length));
}

// The exponent has three digits at least.
std::string Exponential(double value, int decimals, char letter) {
  char buffer[128], tail[16];
  std::snprintf(buffer, sizeof buffer, "%.*e", std::min(decimals, 90), value);
  const std::string text = buffer;
  const size_t mark = text.find('e');
  const int exponent = std::atoi(text.c_str() + mark + 1);
  // printf writes two exponent digits where they are enough, so the exponent is written anew:
  // 12345.678 with two decimals is "1.23E+004".
  std::snprintf(tail, sizeof tail, "%c%c%03d", letter, exponent < 0 ? '-' : '+', std::abs(exponent));
  return text.substr(0, mark) + tail;
}

std::string General(const FormatArg& arg, int digits) {
  if (IsWhole(arg)) return Whole(arg);
  // Without a precision the shortest exact form is used, and the kind tells whether it must be
  // exact as a float or as a double.
  if (digits <= 0) return Shortest(arg.number, arg.kind == FormatArg::Kind::Float);
  char buffer[128];
  std::snprintf(buffer, sizeof buffer, "%.*G", std::min(digits, 90), arg.number);
  return buffer;
}

std::string Grouped(std::string text) {
  Group(text);
  return text;
}

}  // namespace

std::string ToText(const FormatArg& arg, std::string_view code) {
  using Kind = FormatArg::Kind;
  if (arg.kind == Kind::Text) return std::string(arg.text);
  if (arg.kind == Kind::Bool) return arg.integer ? "True" : "False";
  const char letter = code.empty() ? 'G' : code[0];
  int digits = -1;
  if (code.size() > 1) {
    auto [end, error] = std::from_chars(code.data() + 1, code.data() + code.size(), digits);
    // The rest must be one whole number that isn't negative. "D2" passes; "0.00" and "#,##0" fail
    // at their second character and are patterns. "00" passes, but its letter is no code, so it
    // reaches Pattern through the default case.
    if (error != std::errc() || end != code.data() + code.size() || digits < 0) return Pattern(arg, code);
  }
  const int decimals = digits < 0 ? 2 : digits;
  switch (letter) {
    case 'D':
    case 'd': NeedWhole(arg); return Padded(arg, digits);
    case 'X':
    case 'x': NeedWhole(arg); return Hexadecimal(arg, digits, letter == 'X');
    case 'F':
    case 'f': return Decimal(arg, decimals);
    case 'N':
    case 'n': return Grouped(Decimal(arg, decimals));
    case 'P':
    case 'p': return Grouped(Fixed(Number(arg) * 100, decimals)) + " %";
    case 'E':
    case 'e': return Exponential(Number(arg), digits < 0 ? 6 : digits, letter);
    case 'G':
    case 'g': return General(arg, digits);
    default: return Pattern(arg, code);
  }
}

std::string FormatList(std::string_view format, std::span<const FormatArg> args) {
  std::string text;
  FormatInto(text, format, args);
  return text;
}

void FormatInto(std::string& text, std::string_view format, std::span<const FormatArg> args) {
  auto wrong = [] { return std::invalid_argument("Input string was not in a correct format."); };
  // Made aside: the text then needs only as much memory as it has letters, and may be among its own arguments.
  char room[256];
  // Short results stay in `room` on the stack; longer ones make the resource take memory from the
  // heap. The reserve leaves one byte for the terminating zero.
  std::pmr::monotonic_buffer_resource memory(room, sizeof room);
  std::pmr::string out(&memory);
  out.reserve(sizeof room - 1);
  for (size_t i = 0; i < format.size();) {
    char c = format[i];
    if (c != '{' && c != '}') {
      out += c;
      ++i;
      continue;
    }
    // A doubled brace stands for one. This must be tested before a place is looked for, or "{{"
    // would open one.
    if (i + 1 < format.size() && format[i + 1] == c) {
      out += c;
      i += 2;
      continue;
    }
    size_t close = format.find('}', i);
    if (c == '}' || close == format.npos) throw wrong();
    std::string_view item = format.substr(i + 1, close - i - 1), code;
    i = close + 1;
    // The code is split off before the width, because a pattern may hold commas itself:
    // "{0,8:#,##0}" has width 8 and code "#,##0".
    if (size_t colon = item.find(':'); colon != item.npos) {
      code = item.substr(colon + 1);
      item = item.substr(0, colon);
    }
    int width = 0;
    if (size_t comma = item.find(','); comma != item.npos) {
      width = std::atoi(std::string(item.substr(comma + 1)).c_str());
      item = item.substr(0, comma);
    }
    size_t index = 0;
    auto [end, error] = std::from_chars(item.data(), item.data() + item.size(), index);
    // An empty index or one with a minus fails to parse, since it is read as unsigned.
    if (error != std::errc() || index >= args.size()) throw wrong();
    const FormatArg& arg = args[index];
    // Text arguments are used through their view and need no copy; `made` must outlive `value`,
    // which may point into it.
    const std::string made = arg.kind == FormatArg::Kind::Text ? "" : ToText(arg, code);
    const std::string_view value = arg.kind == FormatArg::Kind::Text ? arg.text : made;
    size_t pad = size_t(std::abs(width)) > value.size() ? size_t(std::abs(width)) - value.size() : 0;
    // A positive width puts the spaces in front, a negative one behind. A value longer than the
    // width is never cut.
    out.append(width > 0 ? pad : 0, ' ').append(value).append(width < 0 ? pad : 0, ' ');
  }
  // Assigned only at the end, so `text` is unchanged if a place was wrong.
  text = out;
}

}  // namespace host
