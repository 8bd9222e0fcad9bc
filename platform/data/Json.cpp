// Provisional: the whole value library is on its way and replaces this file.
#include "platform/data/Json.h"
#include <fmt/format.h>
#include <boost/json.hpp>
#include <cmath>
namespace ombrik {
static Json Conv(const boost::json::value& v) {
    using namespace boost::json;
    switch (v.kind()) {
        case kind::null:
            return {};
        case kind::bool_:
            return v.get_bool();
        case kind::int64:
            return std::int64_t(v.get_int64());
        case kind::uint64:
            return Json(std::uint64_t(v.get_uint64()));
        case kind::double_:
            return v.get_double();
        case kind::string:
            return std::string(v.get_string().c_str());
        case kind::array: {
            Json::Array a;
            for (auto& e : v.get_array()) a.push_back(Conv(e));
            return a;
        }
        case kind::object: {
            Json::Members m;
            for (auto& e : v.get_object()) m.emplace_back(std::string(e.key()), Conv(e.value()));
            return m;
        }
    }
    return {};
}
Json::Json(std::uint64_t v) {
    if (v <= INT64_MAX)
        _value = std::int64_t(v);
    else
        _value = v;
}
Json Json::Parse(std::string_view t, const JsonParseOptions& o) {
    boost::json::error_code ec;
    boost::json::parse_options p;
    p.allow_comments = o.AllowComments;
    p.allow_trailing_commas = o.AllowComments;
    auto v = boost::json::parse(boost::json::string_view(t.data(), t.size()), ec, {}, p);
    if (ec) throw JsonError(ec.message());
    return Conv(v);
}
std::string_view Json::KindText() const {
    static const char* n[] = {"null",     "true or false", "a number", "a number",
                              "a number", "a text",        "a list",   "an object"};
    return n[int(GetKind())];
}
static void W(const Json& j, std::string& o) {
    switch (j.GetKind()) {
        case Json::Kind::Null:
            o += "null";
            break;
        case Json::Kind::Bool:
            o += j.AsBool() ? "true" : "false";
            break;
        case Json::Kind::Integer:
            o += std::to_string(j.AsInteger());
            break;
        case Json::Kind::Unsigned:
            o += std::to_string(j.AsUnsigned());
            break;
        case Json::Kind::Double: {
            auto s = fmt::format("{}", j.AsDouble());
            o += s;
            break;
        }
        case Json::Kind::String:
            o += '"';
            o += j.AsString();
            o += '"';
            break;
        case Json::Kind::Array: {
            o += '[';
            bool f = true;
            for (auto& e : j.AsArray()) {
                if (!f) o += ',';
                f = false;
                W(e, o);
            }
            o += ']';
            break;
        }
        case Json::Kind::Object: {
            o += '{';
            bool f = true;
            for (auto& e : j.AsObject()) {
                if (!f) o += ',';
                f = false;
                o += '"' + e.first + "\":";
                W(e.second, o);
            }
            o += '}';
        }
    }
}
std::string Json::ToText(const JsonTextOptions&) const {
    std::string o;
    W(*this, o);
    return o;
}
template <class T, class V>
static T& G(V& v, const char* n, std::string_view k) {
    if (auto* p = std::get_if<std::remove_const_t<T>>(&v)) return *p;
    throw JsonError(std::string("expected ") + n + ", found " + std::string(k));
}
bool Json::AsBool() const { return G<const bool>(_value, "bool", KindText()); }
std::int64_t Json::AsInteger() const {
    if (GetKind() == Kind::Double) return std::int64_t(std::get<double>(_value));
    return G<const std::int64_t>(_value, "integer", KindText());
}
std::uint64_t Json::AsUnsigned() const {
    if (GetKind() == Kind::Integer) return std::uint64_t(AsInteger());
    return G<const std::uint64_t>(_value, "integer", KindText());
}
double Json::AsDouble() const {
    if (GetKind() == Kind::Integer) return double(AsInteger());
    if (GetKind() == Kind::Unsigned) return double(AsUnsigned());
    return G<const double>(_value, "number", KindText());
}
const std::string& Json::AsString() const { return G<const std::string>(_value, "text", KindText()); }
const Json::Array& Json::AsArray() const { return G<const Array>(_value, "list", KindText()); }
Json::Array& Json::AsArray() { return G<Array>(_value, "list", KindText()); }
const Json::Members& Json::AsObject() const { return G<const Members>(_value, "object", KindText()); }
Json::Members& Json::AsObject() { return G<Members>(_value, "object", KindText()); }
const Json* Json::Find(std::string_view n) const {
    if (!IsObject()) return nullptr;
    for (auto& m : AsObject())
        if (m.first == n) return &m.second;
    return nullptr;
}
const Json& Json::At(std::string_view n) const {
    if (auto* f = Find(n)) return *f;
    throw JsonError("no member");
}
Json& Json::Set(std::string n, Json v) {
    if (IsNull()) _value = Members{};
    for (auto& m : AsObject())
        if (m.first == n) return m.second = std::move(v);
    AsObject().emplace_back(std::move(n), std::move(v));
    return AsObject().back().second;
}
}  // namespace ombrik
