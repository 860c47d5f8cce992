// What the library must know of the process that it lives in.
#pragma once

// The library's threads don't survive a fork. In a child process they are gone, and what they held is held for ever, so
// exports refuse to work there. A program may fork until the library starts its first thread, and use it in the child.
void noteThreadStart(); // before each thread
bool wereThreadsKilled();

// The process is about to end, though other threads may still call the library.
void noteProcessEnd();
bool isProcessDetaching();
