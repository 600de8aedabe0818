#pragma once

#include <string>
#include <string_view>

#include "engine/core/subscription.h"
#include "engine/core/text.h"
#include "engine/reflect/json.h"
#include "framework/data/util/date_time.h"
#include "framework/framework.h"

namespace engine {
class Animator;
}

namespace Korvane {

// Small helpers that need no state.
struct ProjectUtil {
  // A text as tables store it: "//" stands for "/", and the two characters "\n" for a line break.
  static std::string CheckString(std::string_view text);
  // "+5", "x2": a number with a sign that says what it does.
  static bool HasOperatorSymbol(std::string_view text) {
    return !text.empty() && std::string_view("+-*xX\\").find(text.front()) != text.npos;
  }

  // "ScLobby"; empty before the first scene.
  static std::string CurrentSceneName();
  // The loading picture, for as long as the result lives.
  [[nodiscard]] static ScopedSubscription ShowLoading();

  // ── Numbers and time ──
  // Up to half the degree away from the base.
  static int GetRandom(int baseValue, int randomDegree);
  static bool IsCloseTime(DateTime to, DateTime current) { return to <= current; }
  static bool IsStartTime(DateTime from, DateTime current) { return from < current; }
  static bool IsEqualDate(DateTime src, DateTime target) { return src.Date() == target.Date(); }
  // The text with only the largest unit of the time after it. 0 stands for no end.
  static std::string ProcessRemainingTime(const std::string& baseText, int remainingSeconds);

  // ── Texts ──
  // ".../icons/sword_01.png" → "sword_01".
  static std::string GetNameByUrl(const std::string& url);
  // The number after that character; -1 without one. Throws FormatError where no number follows.
  static int GetExtractStringConvertInt(std::string_view text, char separateWord);
  // Empty pieces are skipped, and one that is no T ends the list; both with an error in the log.
  template <class T>
  static std::vector<T> GetStringToSplitValue(std::string_view baseText, char separateWord);
  // The member 0, with an error in the log, for an unknown name.
  template <DescribedEnum E>
  static E ConvertEnum(std::string_view value) {
    auto member = TryParseEnum<E>(value);
    if (!member) LogError("casting error value {} to {}", value, PlainNameOf<E>());
    return member.value_or(E{});
  }

  static bool IsEnglish(char32_t ch);
  static bool IsNumeric(char32_t ch);
  static bool IsKorean(char32_t ch);
  static bool IsHiragana(char32_t c);
  static bool IsKatakana(char32_t c);
  static bool IsKanji(char32_t c);
  static bool ContainsKorean(std::string_view text);
  static bool ContainsJapanese(std::string_view text);

  // ── MD5: in capital hexadecimal digits, but that of a text in small ones ──
  static std::string ToMD5(std::span<const std::byte> input);
  static std::string ToMD5(std::string_view input);
  // Throws FileError.
  static std::string GetMD5(const std::string& filePath);
  static bool ValidateMD5(const std::string& filePath, std::string_view hash);

  // ── Files and the device ──
  // Throws FileError, also for a file that is there and may not be overwritten.
  static void DirectoryCopy(const std::string& sourceDirName, const std::string& destDirName,
                            bool copySubDirs, bool overwrite);
  static bool IsNetworkable();
  static std::string MyEscapeURL(std::string_view url);
  // Opens the mail program with the game's version and the code in the body.
  static void SendEmail(const std::string& email, std::string_view title, std::string_view code);

  // ── Objects ──
  // Lets the target shrink back from twice its size.
  static void ScaleAnimationForUpdateLabel(Object& target);
  // In seconds; 0, with an error in the log, for an unknown clip.
  static float GetDurationAnimation(Animator& animator, std::string_view animationName);
  // From p1 to p2 by a point beside the line: `midPointRate` along it, `midLengthRate` of its length away.
  static std::array<glm::vec3, 3> GetTwoPathFromSpline(glm::vec3 p1, glm::vec3 p2, float midLengthRate,
                                                       float midPointRate, bool isRandom);
};

template <class T>
std::vector<T> ProjectUtil::GetStringToSplitValue(std::string_view baseText, char separateWord) {
  std::vector<T> values;
  try {
    for (auto& piece : Split(baseText, separateWord)) {
      if (piece.empty())
        LogError("split word invalid");
      else
        values.push_back(std::is_arithmetic_v<T> ? FromJson<T>(piece) : FromValue<T>(piece));
    }
  } catch (const FormatError& error) {
    LogError("GetStringToSplitInt error : {}", error.what());
  }
  return values;
}

}  // namespace Korvane
