/*
 * Fills in the Type that a DESCRIBE line builds: the constructor sets names and takes over what
 * the base describes, then each entry adds a member or an operation.
 */
#include "platform/data/Describe.h"

namespace ombrik {

namespace {

bool IsCapital(char c) { return c >= 'A' && c <= 'Z'; }

// The capitals at the beginning become small, but for the first letter of a second word.
std::string ContentNameOf(std::string_view name) {
    std::string result(name);
    for (std::size_t i = 0; i < name.size() && IsCapital(name[i]); ++i) {
        // Stops at a capital that begins a new word: "URLPath" becomes "urlPath", while "ID"
        // becomes "id" throughout.
        if (i > 0 && i + 1 < name.size() && !IsCapital(name[i + 1]) && name[i + 1] != '_') break;
        result[i] = char(name[i] + ('a' - 'A'));
    }
    return result;
}

}  // namespace

TypeDraft::TypeDraft(std::string_view name, const Type* base, Type::Functions functions,
                     CallbackTraits callbacks) {
    _type._fullName = name;
    for (auto at = _type._fullName.find("::"); at != std::string::npos; at = _type._fullName.find("::")) {
        _type._fullName.replace(at, 2, ".");
    }
    // Without a dot, rfind gives npos, and npos + 1 is 0, so the whole name is kept.
    _type._name = _type._fullName.substr(_type._fullName.rfind('.') + 1);
    if (base) {
        _type._base = base;
        // Copied, so inherited entries come before the class's own.
        _type._members = base->_members;
        _type._operations = base->_operations;
    }
    _type._functions = functions;
    _type._callbacks = callbacks;
}

void TypeDraft::AddMember(std::string_view code, std::string_view name, std::size_t offset,
                          const ValueType& value, bool isOptional) {
    if (name.empty()) name = code.substr(code.starts_with('_') ? 1 : 0);
    // `_title` is named "title". Only the address of `value` is kept, so it must outlive the
    // description.
    _type._members.push_back({std::string(name), ContentNameOf(name), code, offset, &value, isOptional});
}

void TypeDraft::AddOperation(std::string_view code, std::string_view name, bool takesArgument,
                             std::function<void(Described& target, const Json& argument)> call) {
    _type._operations.push_back({std::string(name.empty() ? code : name), takesArgument, std::move(call)});
}

}  // namespace ombrik
