/*
 * Finds an error code's enum member by value and returns its name, or an empty text.
 */
#include "data/ErrorInfo.h"

std::string ErrorInfoHelper::GetLocalizationTerm(ErrorInfo::CODE code) {
  for (const engine::EnumInfo::Member& member : DescribeEnum(code).Members()) {
    if (member.Value == static_cast<std::int64_t>(code)) {
      return member.Name;
    }
  }
  return {};
}
