// A form says how a kind of statement in a section is read and written. The comments name the members of `Statement`
// that each form uses, such as the attribute `id`.
#pragma once

#include "camerafile/language/statements.h"

namespace camerafile::forms {

using Input = SectionInput&;
using Output = const SectionOutput&;
using Row = const Statement&; // a row of a table in statements.cpp

// ---- General forms: forms.cpp -------------------------------------------------------------------------------------
extern const Form integer, unsignedInteger, hexInteger; // an integer for the u32 attribute `id`
extern const Form word;                                 // one of `words` for the u32 attribute `id`
extern const Form readOnlyWord; // like `word`, but never written, because another statement writes the attribute
extern const Form flag;         // one of two `words` for the Bool32 attribute `id`
extern const Form integerFlag, nonZeroFlag; // an integer for the Bool32 attribute `id`; nonZeroFlag makes it 0 or 1
extern const Form number;                   // a number for the double attribute `id`
extern const Form text, serialText;         // a text for the string attribute `id`; serialText has escape codes
extern const Form ignoredInteger;           // an integer that is checked, but neither stored nor written again
extern const Form block;                    // the statements of `block` in braces

// The electrical kind of a signal (TTL or RS422) for the Bool32 attribute `id`, and its polarity for `secondId`. A
// `signalOfSharedKind` shares its `id` with a `signal`, and only the `signal` sets this attribute.
extern const Form signal, signalOfSharedKind;

extern const Form controlLineSource; // the signal on a control line: its type for `id`, its number for `secondId`

// ---- Forms for one particular statement ---------------------------------------------------------------------------
extern const Form window, maxImageSize, binaryThreshold, scaling, lutTransform, dataFpgaControl, quadratureEncoder;
extern const Form csyncSource, slaveAcqMode, csyncOut, pgOutput, vcoDivider, skippedBlock;
extern const Form baud, dataBits, stopBits, bitstreamCompressed, lightHead;

// tap_and_trigger_forms.cpp
extern const Form interlaced, interlacedCurrent, sequential, simultaneous, tap, trigger;

} // namespace camerafile::forms
