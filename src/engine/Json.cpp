/*
 * Reads, holds and writes JSON values. Parse has nlohmann's reader call a Builder, which gathers
 * values on one flat stack and folds them into a list or object when it closes. Lists and objects
 * sit behind shared pointers; Add and Set go through Own, which first makes a copy if somebody
 * else holds the same one. The index operators answer a miss with a shared null, and the typed
 * getters read a member by way of its text.
 */
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/Text.h"
#include <nlohmann/json.hpp>
#include <span>

namespace {
// Returned by reference for a missing member or index, so lookups can be chained without a check
// in between.
const Json nothing;

// Builds a value while the text is read.
class Builder {
public:
    Json root;
    std::string error;

    bool null() { return Put({}); }
    bool boolean(bool truth) { return Put(truth); }
    bool number_integer(std::int64_t number) { return Put(number); }
    bool number_unsigned(std::uint64_t number) {
        // Up to 9223372036854775807 a number stays whole; one more and it becomes a double, which
        // keeps the size but not every digit.
        return number <= std::uint64_t(INT64_MAX) ? Put(std::int64_t(number)) : Put(double(number));
    }
    bool number_float(double number, const std::string&) { return Put(number); }
    bool string(const std::string& text) { return Put(text); } // not moved: the reader goes on with its long buffer
    bool binary(std::vector<std::uint8_t>&) { return false; }
    bool start_array(std::size_t) { return Open(true); }
    bool start_object(std::size_t) { return Open(false); }
    bool end_array() { return Close(); }
    bool end_object() { return Close(); }
    bool key(const std::string& text) {
        name = text;
        return true;
    }
    bool parse_error(std::size_t, const std::string&, const nlohmann::detail::exception& e) {
        // "[json.exception.parse_error.101] parse error at line 3, column 5: ...; last read: '...'": that may be a
        // token of an answer, and errors are reported.
        error = e.what();
        error.erase(0, error.find("at line"));
        error.resize(std::min(error.size(), error.find("; last read")));
        return false;
    }

private:
    struct Level {
        bool isList;
        std::string name;  // of the member that it is itself
        std::size_t first; // of what stands in it
    };
    // With nothing open the value is the whole document; otherwise it waits on the stack under the
    // name that key() left. In a list that name has no meaning, and Close drops it.
    bool Put(Json value) {
        if (open.empty())
            root = std::move(value);
        else
            values.emplace_back(std::move(name), std::move(value));
        return true;
    }
    bool Open(bool list) {
        // A text from outside may nest as deep as it likes, the stack of whoever walks through it can't.
        if (open.size() == 200) {
            error = "is nested too deep";
            return false;
        }
        // The name is put aside because the members inside overwrite it. The present size marks
        // where the contents of this level begin.
        open.push_back({list, std::move(name), values.size()});
        return true;
    }
    // Takes what was stacked since Open and puts it back as one value. In {"a":[1,2],"b":3} the
    // list opens with first = 0 and the name "a"; at "]" the values 1 and 2 leave the stack and
    // "a" with its list takes their place. At "}" this member and "b" become the root.
    bool Close() {
        Level done = std::move(open.back());
        open.pop_back();
        name = std::move(done.name);
        const std::span inside = std::span(values).subspan(done.first);
        Json made;
        if (done.isList) {
            Json::List items;
            items.reserve(inside.size());
            for (auto& [none, item] : inside) items.push_back(std::move(item));
            made = std::move(items);
        } else
            made = Json::Object(std::move_iterator(inside.begin()), std::move_iterator(inside.end()));
        // Before Put, as the finished value has to stand where its contents stood.
        values.resize(done.first);
        return Put(std::move(made));
    }
    std::vector<Level> open;
    Json::Object values; // of all that is open, so that each list is made when its length is known
    std::string name;    // of the member that comes next
};

void WriteText(std::string& out, std::string_view text) {
    const auto isPlain = [](char c) { return std::uint8_t(c) >= ' ' && c != '"' && c != '\\'; };
    out += '"';
    while (!text.empty()) {
        const auto plain = std::size_t(std::ranges::find_if_not(text, isPlain) - text.begin());
        out += text.substr(0, plain);
        text.remove_prefix(plain);
        if (text.empty()) break;
        const char c = text.front();
        text.remove_prefix(1);
        if (c == '"' || c == '\\')
            (out += '\\') += c;
        else if (c == '\n')
            out += "\\n";
        else {
            char code[8];
            std::snprintf(code, sizeof code, "\\u%04x", unsigned(c));
            out += code;
        }
    }
    out += '"';
}

void WriteValue(std::string& out, const Json& value) {
    // Also remembers whether anything was written: while it is still '[', no item or member has
    // come, for objects too. The list [1,2] is made of "[1", ",2" and "]"; an empty one gets both
    // brackets at the end.
    char mark = '[';
    if (value.IsObject()) {
        for (const auto& [name, member] : value.Members()) {
            out += mark == '[' ? '{' : ',';
            mark = ',';
            WriteText(out, name);
            out += ':';
            WriteValue(out, member);
        }
        out += mark == '[' ? "{}" : "}";
    } else if (value.IsList()) {
        for (const Json& item : value.Items()) {
            out += mark;
            mark = ',';
            WriteValue(out, item);
        }
        out += mark == '[' ? "[]" : "]";
    } else if (value.IsText())
        WriteText(out, value.ToText());
    else if (value.IsBool())
        out += value.ToText() == "True" ? "true" : "false";
    else
        out += value.IsNull() ? "null" : value.ToText();
}

// A present member as a number; what can't be read is told, and counts as 0.
template <class T, class Read> T Number(const Json& in, std::string_view name, T missing, Read read) {
    const Json* value = in.Find(name);
    // A member that is null counts as missing here and gives the default, without a line in the
    // log.
    if (!value || value->IsNull()) return missing;
    const std::string text = value->ToText();
    if (const auto number = read(text)) return T(*number);
    Log::Error("\"" + std::string(name) + "\" is no number: " + text);
    return {};
}
} // namespace

Json::Json() = default;
// Not the variant's own copy: that crashes where there is no memory for it.
Json::Json(const Json& other) {
    // For a list or object this copies the shared pointer only, so both values then hold the same
    // one.
    std::visit([this](const auto& one) { value = std::decay_t<decltype(one)>(one); }, other.value);
}
// The source is left as null, not as an empty text or a null pointer, so it can still be read and
// changed.
Json::Json(Json&& other) noexcept : value(std::exchange(other.value, {})) {}
Json::~Json() = default;
Json& Json::operator=(const Json& other) {
    // The copy is complete before the old value goes, so a value may be replaced by one of its own
    // members.
    return *this = Json(other);
}
Json& Json::operator=(Json&& other) noexcept {
    value = std::exchange(other.value, {});
    return *this;
}
Json::Json(std::string text) : value(std::move(text)) {}
Json::Json(List list) : value(std::make_shared<List>(std::move(list))) {}
Json::Json(Object object) : value(std::make_shared<Object>(std::move(object))) {}
bool Json::operator==(const Json& other) const {
    // The first comparison settles simple values and shared lists or objects at once; separate
    // ones are compared by content. Order counts, so {"a":1,"b":2} differs from {"b":2,"a":1}, and
    // so does the kind: a whole 1 is not equal to a double 1.0.
    return value == other.value || (IsList() && other.IsList() && Items() == other.Items()) ||
           (IsObject() && other.IsObject() && Members() == other.Members());
}
// Has to be called before each change to a list or object. A value of another kind is dropped for
// an empty T. If the pointer is shared, only this level is copied: the items inside go on sharing
// their own contents until they are changed themselves.
template <class T> T& Json::Own() {
    auto* mine = std::get_if<std::shared_ptr<T>>(&value);
    if (!mine) return *value.template emplace<std::shared_ptr<T>>(std::make_shared<T>());
    if (mine->use_count() > 1) *mine = std::make_shared<T>(**mine);
    return **mine;
}

Json Json::Parse(std::string_view text) {
    Builder builder;
    if (!nlohmann::json::sax_parse(text, &builder)) throw JsonError(builder.error);
    return std::move(builder.root);
}

std::string Json::Write() const {
    std::string out;
    WriteValue(out, *this);
    return out;
}

bool Json::IsNullOrEmpty() const {
    if (auto* text = std::get_if<std::string>(&value)) return text->empty();
    return IsNull() || (IsList() && Items().empty()) || (IsObject() && Members().empty());
}

std::string Json::ToText() const {
    if (auto* text = std::get_if<std::string>(&value)) return *text;
    if (auto* whole = std::get_if<std::int64_t>(&value)) return Text::Of(*whole);
    if (auto* number = std::get_if<double>(&value)) return Text::Of(*number);
    if (auto* truth = std::get_if<bool>(&value)) return Text::Of(*truth);
    return IsNull() ? "" : Write();
}

const Json::List& Json::Items() const& {
    // Static, so that the reference stays good after the call.
    static const List none;
    auto* list = std::get_if<std::shared_ptr<List>>(&value);
    return list ? **list : none;
}

const Json::Object& Json::Members() const& {
    static const Object none;
    auto* object = std::get_if<std::shared_ptr<Object>>(&value);
    return object ? **object : none;
}

void Json::Add(Json item) {
    Own<List>().push_back(std::move(item));
}

const Json* Json::Find(std::string_view name) const {
    const Object& members = Members();
    // From the end, since the reader keeps members of the same name: in {"a":1,"a":2} the 2
    // counts.
    for (auto member = members.rbegin(); member != members.rend(); ++member)
        if (member->first == name) return &member->second;
    return nullptr;
}

const Json& Json::operator[](std::string_view name) const& {
    const Json* found = Find(name);
    return found ? *found : nothing;
}

const Json& Json::operator[](std::size_t index) const& {
    return index < Items().size() ? Items()[index] : nothing;
}

void Json::Set(std::string_view name, Json to) {
    // Own comes before Find: the member found then belongs to this value alone, and writing
    // through the const_cast can't change a copy. A known member keeps its place in the order.
    Object& members = Own<Object>();
    if (const Json* found = Find(name))
        const_cast<Json&>(*found) = std::move(to);
    else
        members.push_back({std::string(name), std::move(to)});
}

int Json::GetInt(std::string_view name, int missing) const {
    return Number(*this, name, missing, Text::ToWhole<int>);
}
std::int64_t Json::GetLong(std::string_view name, std::int64_t missing) const {
    return Number(*this, name, missing, Text::ToWhole<std::int64_t>);
}
float Json::GetFloat(std::string_view name, float missing) const {
    return Number(*this, name, missing, Text::ToDecimal<float>);
}
bool Json::GetBool(std::string_view name, bool missing) const {
    const Json* found = Find(name);
    // Unlike in the other getters, a null member doesn't give the default: its empty text goes to
    // IsTrue.
    return found ? Text::IsTrue(found->ToText()) : missing;
}
std::string Json::GetString(std::string_view name, std::string_view missing) const {
    const Json* found = Find(name);
    return found && !found->IsNull() ? found->ToText() : std::string(missing);
}
