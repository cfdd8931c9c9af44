/*
 * Turns trees of tables, lists and plain values into compact text and back. Writing is one
 * recursive walk. Reading moves a single position through the text: Container handles the brackets
 * and calls itself for nested ones, Token cuts out a key or value, and Scalar gives it a type.
 */
#include "data/Jsonparser.h"

#include <charconv>
#include <cmath>
#include <stdexcept>

#include "host/base/Format.h"
#include "host/base/Strings.h"
#include "host/base/Text.h"

namespace ZSqlite {

namespace {

// Reading recurses once per level, so this bound keeps a text of many brackets from using up the
// stack.
constexpr int MostNested = 500;

std::string Quote(std::string_view text) {
  std::string quoted = "\"";
  for (char c : text) {
    if (c == '"' || c == '\\') quoted += '\\';
    quoted += c;
  }
  return quoted + '"';
}

// In the form that unpack takes for a fraction: 3.0, 1.5E-7.
std::string Number(double value) {
  // Infinity and NaN have no written form here and come back as null.
  if (!std::isfinite(value)) return "null";
  char buffer[32];
  std::string text(buffer, std::to_chars(buffer, buffer + sizeof buffer, value).ptr);
  size_t exponent = std::min(text.find('e'), text.size());
  std::string mantissa = text.substr(0, exponent);
  // Without a point, the reader would take 3 for a whole number and not for a fraction.
  if (mantissa.find('.') == std::string::npos) mantissa += ".0";
  if (exponent == text.size()) return mantissa;
  // Drops the plus sign, which the reader refuses: -1e+30 becomes -1.0E30, while 1.5e-09 keeps its
  // minus and becomes 1.5E-09.
  return mantissa + 'E' + text.substr(exponent + (text[exponent + 1] == '+' ? 2 : 1));
}

void Write(std::string& out, const JsonValue& value) {
  const char* comma = "";
  if (auto* table = std::get_if<JsonTable>(&value)) {
    out += '{';
    // The map compares the kind of key first, so text keys come before number keys, each kind in
    // its own order.
    for (const auto& [key, member] : *table) {
      auto* text = std::get_if<std::string>(&key);
      out += comma + (text ? Quote(*text) : ToText(std::get<int64_t>(key))) + ':';
      Write(out, member);
      comma = ",";
    }
    out += '}';
  } else if (auto* list = std::get_if<JsonList>(&value)) {
    out += '[';
    for (const JsonValue& element : *list) {
      out += comma;
      Write(out, element);
      comma = ",";
    }
    out += ']';
  } else if (auto* text = std::get_if<std::string>(&value)) {
    out += Quote(*text);
  } else if (auto* truth = std::get_if<bool>(&value)) {
    out += *truth ? "true" : "false";
  } else if (auto* number = std::get_if<int64_t>(&value)) {
    out += ToText(*number);
  } else if (auto* fraction = std::get_if<double>(&value)) {
    out += Number(*fraction);
  } else {
    out += "null";
  }
}

class Reader {
 public:
  explicit Reader(std::string_view text) : text_(text) {}

  JsonValue Root() {
    // Whatever stands before the first bracket is passed over, and what follows the matching end
    // is not looked at.
    at_ = text_.find_first_of("{[");
    return at_ == std::string_view::npos ? JsonValue() : Container(0);
  }

 private:
  [[noreturn]] static void Fail() { throw std::runtime_error("format error"); }

  // Expects at_ on the opening bracket and leaves it behind the closing one, or at the end of the
  // text.
  JsonValue Container(int depth) {
    if (depth > MostNested) Fail();
    JsonTable table;
    JsonList list;
    bool isTable = text_[at_++] == '{';
    for (;;) {
      std::string key;
      if (isTable) key = Token(":,]}").text;
      // A key without a colon has no value and is left out of the table.
      bool hasValue = !isTable || Take(':');
      Skip();
      if (hasValue && at_ < text_.size() && (text_[at_] == '{' || text_[at_] == '[')) {
        JsonValue inner = Container(depth + 1);
        if (isTable) table[key] = std::move(inner);
        else list.push_back(std::move(inner));
        // Moves on to the next comma or bracket; the returned piece is not used.
        Token(",]}");
      } else if (hasValue) {
        Piece piece = Token(",]}");
        // A value that touches the end of the text may have been cut off, so it is dropped:
        // "[1,,[2,3" keeps 1 and 2 but not 3.
        if (at_ >= text_.size()) break;  // may go on behind the end
        // Nothing between two commas adds no element, whereas a quoted empty text does.
        if (piece.quoted || !piece.text.empty()) {
          JsonValue value = Scalar(piece, isTable);
          if (isTable) {
            // Applies to keys of plain values; the key of a nested table or list keeps its
            // apostrophes.
            std::erase(key, '\'');
            table[key] = std::move(value);
          } else {
            list.push_back(std::move(value));
          }
        }
      }
      if (at_ >= text_.size()) break;
      // Steps over the separator. Anything but a comma closes the container, so either bracket
      // will do.
      if (text_[at_++] != ',') break;
    }
    return isTable ? JsonValue(std::move(table)) : JsonValue(std::move(list));
  }

  struct Piece {
    std::string text;
    bool quoted = false;
  };
  // Up to one of the ends, which stays; the text without its quotes.
  Piece Token(std::string_view ends) {
    Skip();
    Piece piece;
    if (Take('"')) {
      piece.quoted = true;
      for (; at_ < text_.size() && text_[at_] != '"'; ++at_) {
        // Steps over the backslash, so that an escaped quote is added to the text and doesn't end
        // it.
        if (text_[at_] == '\\' && ++at_ >= text_.size()) return piece;
        piece.text += text_[at_];
      }
      Take('"');
      Skip();
      if (at_ < text_.size() && ends.find(text_[at_]) == std::string_view::npos) Fail();
    } else {
      size_t end = std::min(text_.find_first_of(ends, at_), text_.size());
      piece.text = host::Trim(text_.substr(at_, end - at_));
      at_ = end;
    }
    return piece;
  }

  // In lists, the three words may be written in capitals.
  static JsonValue Scalar(Piece& piece, bool exact) {
    // Quoted words stay texts, so "true" in quotes is no truth value.
    if (piece.quoted) return std::move(piece.text);
    std::string word = piece.text;
    if (!exact) word = host::Lower(word);
    if (word == "true") return true;
    if (word == "false") return false;
    if (word == "null") return nullptr;

    const std::string& text = piece.text;
    // Refuses a plus sign, a small e and words such as nan before the number parser sees them.
    if (text.find_first_not_of("0123456789-.E") != std::string::npos) Fail();
    // The point decides the type. 1E5 gets past the check above but is then tried as a whole
    // number and fails, as does a number too large for 64 bits.
    if (text.find('.') != std::string::npos) {
      if (auto fraction = host::ParseNumber<double>(text)) return *fraction;
    } else if (auto number = host::ParseNumber<int64_t>(text)) {
      return *number;
    }
    Fail();
  }

  void Skip() {
    while (at_ < text_.size() && (std::isspace(uint8_t(text_[at_])) || !text_[at_])) ++at_;
  }
  bool Take(char c) {
    bool there = at_ < text_.size() && text_[at_] == c;
    at_ += there;
    return there;
  }

  std::string_view text_;
  size_t at_ = 0;
};

}  // namespace

std::string Jsonparser::pack(const JsonValue& dict) {
  if (!std::holds_alternative<JsonTable>(dict) && !std::holds_alternative<JsonList>(dict))
    throw std::invalid_argument("can not parse this object to json");
  std::string text;
  Write(text, dict);
  return text;
}

JsonValue Jsonparser::unpack(std::string_view jsonstr) { return Reader(jsonstr).Root(); }

}  // namespace ZSqlite
