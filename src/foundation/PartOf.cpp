/*
 * Takes a named part out of a document and parses it first when it is text.
 */
#include "foundation/PartOf.h"
#include "foundation/Convert.h"

Json PartOf(const Json& document, std::string_view name) {
    const Json& part = document[name];
    if (!part.IsText()) return part;
    Json inside;
    ConvertExtensions::TryDeserializeObject(part.ToText(), inside);
    return inside;
}
