#pragma once
#include "engine/Object.h"

// For tools that lay out scenes; nothing uses it yet.
//
// What somebody wants to say about an object: a text with tags, and how large it is shown and how far it was scrolled.
// It is kept as an element of XML.
class Note : public Component {
public:
    std::string text, iconPath;
    std::vector<std::string> tags;
    bool expanded = true, lockHeight = false, wordWrap = false, isPrefab = false;
    float height = 45, managerHeight = 45, maxHeight = 800;
    Vec2 managerScrollPos, scrollPos;

    std::string title() const; // a template's says so
    std::string tagsStr() const;
    int instanceID() const; // the object's, for as long as the game runs

    // <Note id="3" expanded="True" ...><![CDATA[its text]]></Note>
    std::string GetNode() const;
    void SetNode(const std::string& element);

private:
    mutable int _instanceID = 0;
};
