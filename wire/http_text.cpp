#include "http_text.h"

#include "engine/format.h"

namespace wire {
namespace {

std::string percentEncoded(std::string_view text) {
  std::string result;
  for (char c : text) {
    if ((c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || c == '-' || c == '.') {
      result += c;
    } else {
      constexpr char digits[] = "0123456789ABCDEF";
      result += {'%', digits[uint8_t(c) >> 4], digits[uint8_t(c) & 15]};
    }
  }
  return result;
}

std::string percentDecoded(std::string_view text) {
  std::string result;
  for (size_t i = 0; i < text.size(); ++i) {
    if (text[i] != '%') {
      result += text[i] == '+' ? ' ' : text[i];
      continue;
    }
    uint8_t value = 0;
    const char* digits = text.data() + i + 1;
    if (i + 2 >= text.size() || std::from_chars(digits, digits + 2, value, 16).ptr != digits + 2)
      throw std::runtime_error("a form with a broken % sign");
    result += char(value);
    i += 2;
  }
  return result;
}

void checkField(const std::string& text, std::string_view separators) {
  if (text.find_first_of(separators) != text.npos) throw std::runtime_error("a field that would break its record: " + text);
}

}  // namespace

std::string writeForm(const Form& fields) {
  std::string body;
  for (const auto& [name, value] : fields) addItem(body, '&', percentEncoded(name) + "=" + percentEncoded(value));
  return body;
}

Form readForm(std::string_view body) {
  Form fields;
  if (body.empty()) return fields;
  for (std::string_view field : split(body, '&')) {
    const size_t equals = field.find('=');
    if (equals == field.npos) throw std::runtime_error("a form field without a value");
    if (!fields.emplace(percentDecoded(field.substr(0, equals)), percentDecoded(field.substr(equals + 1))).second)
      throw std::runtime_error("a form field that occurs twice");
  }
  return fields;
}

Answer readAnswer(std::string_view text) {
  const auto parts = split(text.substr(0, text.find('\r')), '|');
  Answer answer{std::string(parts[0])};
  if (parts.size() < 2) return answer;
  for (std::string_view piece : split(parts[1], '$')) {
    auto fields = split(piece, ',');
    if (fields.size() < 3) continue;
    fields.resize(5);
    try {
      answer.records.push_back({parseInt(fields[0]), std::string(fields[1]), std::string(fields[2]), std::string(fields[3]),
                                std::string(fields[4])});
    } catch (const std::runtime_error& error) {
      answer.fault = error.what();
      break;
    }
  }
  return answer;
}

std::string withSequenceNumber(std::string text, int64_t number) { return std::move(text) + '\r' + std::to_string(number); }

int64_t sequenceNumberOf(std::string_view text) {
  const size_t end = text.find('\r');
  return end == text.npos ? 0 : readLong(text.substr(end + 1)).value_or(0);
}

std::string writeAnswer(const Answer& answer) {
  checkField(answer.header, "|\r");
  std::string text = answer.header;
  if (!answer.records.empty()) text += '|';
  for (const Record& record : answer.records) {
    for (const std::string* field : {&record.key, &record.data, &record.extra, &record.extra2}) checkField(*field, ",$|\r");
    text += std::to_string(record.type) + "," + record.key + "," + record.data;
    if (!record.extra.empty() || !record.extra2.empty()) text += "," + record.extra;
    if (!record.extra2.empty()) text += "," + record.extra2;
    text += '$';
  }
  return text;
}

}  // namespace wire
