#pragma once
// The standard headers that take long to compile. The build system includes this header in every source file. The most
// common template instantiations are compiled once, in Common.cpp.
#include "runtime/types/Value.h"

#include <algorithm>
#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#ifdef __GLIBCXX__ // the standard libraries of phones have no _M_construct
#define QZ_TEXT_INSTANCES(DO)                                                                                          \
    DO(void std::basic_string<char>::_M_construct(const char*, const char*, std::forward_iterator_tag))                \
    DO(void std::basic_string<char>::_M_construct(char*, char*, std::forward_iterator_tag))
#else
#define QZ_TEXT_INSTANCES(DO)
#endif

#define QZ_COMMON_INSTANCES(DO)                                                                                        \
    DO(class std::basic_string<char>)                                                                                  \
    QZ_TEXT_INSTANCES(DO)                                                                                              \
    DO(class std::vector<std::string>)                                                                                 \
    DO(std::string& std::vector<std::string>::emplace_back(std::string&&))                                             \
    DO(class std::vector<int32_t>)                                                                                     \
    DO(class std::vector<Qz::Value>)                                                                                   \
    DO(Qz::Value& std::vector<Qz::Value>::emplace_back(Qz::Value&&))                                                   \
    DO(class std::vector<const Qz::Type*>)

#define QZ_INSTANTIATED_ELSEWHERE(...) extern template __VA_ARGS__;
QZ_COMMON_INSTANCES(QZ_INSTANTIATED_ELSEWHERE)
#undef QZ_INSTANTIATED_ELSEWHERE
