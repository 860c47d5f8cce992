// The text of a status in the language of the calling thread, else of the user, else in English.
#pragma once

#include "runtime/status.h"

// Stores at most `length` characters, the terminator among them, and leaves the rest of the buffer alone. A text that
// doesn't fit is cut between two characters. GRABIX_ERROR_NULL_POINTER for a buffer that can't be written.
void getErrorTextW(i32 code, wchar_t* buffer, u32 length, Status& status);
void getErrorTextA(i32 code, char* buffer, u32 length, u32 codePage, Status& status);
