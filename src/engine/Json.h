#pragma once
#include <concepts>
#include <cstdint>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

// A text that is no JSON; says in which line.
struct JsonError : std::runtime_error {
    using runtime_error::runtime_error;
};

// What stands in a JSON text: sheets, documents of the server, remote values, what the game tells testers. Objects
// keep their order, whole numbers of 64 bits stay whole. Reading is tolerant: what is missing reads as empty. A copy
// costs nothing: it shares its items and members until one of the two is changed.
class Json {
public:
    using List = std::vector<Json>;
    using Object = std::vector<std::pair<std::string, Json>>; // for (const auto& [name, value] : json.Members())

    // Copied and ended in one place: for each file that does it itself, the variant takes a tenth of its compile time.
    Json();
    Json(const Json& other);
    Json(Json&& other) noexcept;
    ~Json();
    Json& operator=(const Json& other);
    Json& operator=(Json&& other) noexcept;
    template <std::integral T>
    Json(T number) : value(std::conditional_t<std::same_as<T, bool>, bool, std::int64_t>(number)) {}
    Json(std::floating_point auto number) : value(double(number)) {}
    Json(std::string text);
    Json(std::string_view text) : Json(std::string(text)) {}
    Json(const char* text) : Json(std::string(text)) {}
    Json(List list);
    Json(Object object); // Json::Object{{"area", "Level_Home"}, {"level", 3}}
    template <class T> explicit Json(const std::vector<T>& list) : Json(List(list.begin(), list.end())) {}

    static Json Parse(std::string_view text); // throws JsonError
    std::string Write() const;

    bool IsNull() const { return std::holds_alternative<std::monostate>(value); }
    bool IsBool() const { return std::holds_alternative<bool>(value); }
    bool IsWhole() const { return std::holds_alternative<std::int64_t>(value); }
    bool IsText() const { return std::holds_alternative<std::string>(value); }
    bool IsList() const { return std::holds_alternative<std::shared_ptr<List>>(value); }
    bool IsObject() const { return std::holds_alternative<std::shared_ptr<Object>>(value); }
    // Nothing in it: no value, "", [] or {}.
    bool IsNullOrEmpty() const;

    // Every value has a text: 3, 2.5, True, and JSON for lists and objects.
    std::string ToText() const;

    const List& Items() const&;     // none when it is no list
    const Object& Members() const&; // none when it is no object
    // Of a value that is about to go: for (auto& item : Files::ReadJson(file).Items()).
    List Items() const&& { return Items(); }
    Object Members() const&& { return Members(); }
    void Add(Json item); // makes it a list

    // A member by name: the last one of it, or none.
    const Json* Find(std::string_view name) const;
    const Json& operator[](std::string_view name) const&;
    const Json& operator[](std::size_t index) const&;
    Json operator[](std::string_view name) const&& { return (*this)[name]; }
    void Set(std::string_view name, Json value); // makes it an object

    // A missing member gives the default, one that can't be read 0 or false and a line in the log.
    int GetInt(std::string_view name, int missing = 0) const;
    std::int64_t GetLong(std::string_view name, std::int64_t missing = 0) const;
    float GetFloat(std::string_view name, float missing = 0) const;
    bool GetBool(std::string_view name, bool missing = false) const; // true are "x", "true", "t" and 1
    std::string GetString(std::string_view name, std::string_view missing = "") const;

    bool operator==(const Json& other) const;

private:
    template <class T> T& Own(); // a list or an object that nobody else has
    std::variant<std::monostate, bool, std::int64_t, double, std::string, std::shared_ptr<List>,
                 std::shared_ptr<Object>>
        value;
};
