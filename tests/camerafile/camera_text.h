// Short functions that parse and write camera files, for tests.
#pragma once

#include <gtest/gtest.h>

#include "camerafile/language/parser.h"
#include "camerafile/language/writer.h"

inline std::string fileWith(const std::string& items)
{
    return "CameraFile (6.64) { " + items + " }";
}

inline camerafile::CameraFileDocument parsed(const std::string& text)
{
    camerafile::CameraFileDocument document(0);
    const camerafile::ParseResult result = parseCameraFile(document, text);
    EXPECT_TRUE(result.accepted) << result.message << "\n" << text;
    return document;
}

inline camerafile::InterfaceInfo sectionWith(const std::string& statements, const std::string& key = "6022")
{
    return parsed(fileWith("InterfaceInfo (" + key + ") { " + statements + " }")).sections.at(0);
}

inline std::string written(const camerafile::CameraFileDocument& document)
{
    Status status;
    const std::string text = writeCameraFile(document, status);
    EXPECT_EQ(status.code(), 0) << text;
    return text;
}

// Returns the text of a camera file that only contains this section.
inline std::string written(const camerafile::InterfaceInfo& section)
{
    camerafile::CameraFileDocument document(6.64);
    document.sections = {section};
    return written(document);
}
