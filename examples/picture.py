"""Takes a picture from img0, and prints its size."""
import ctypes
grabix = ctypes.CDLL("libgrabix.so")  # found through LD_LIBRARY_PATH; a full path works too

def check(status):
    if status < 0:
        text = ctypes.create_string_buffer(255)
        grabix.imgShowError(status, text)
        raise RuntimeError(text.value.decode())

board, size, image = ctypes.c_uint32(), ctypes.c_uint32(), ctypes.c_void_p()
check(grabix.imgInterfaceOpen(b"img0", ctypes.byref(board)))
try:
    check(grabix.imgSetAttributeFromVoidPtr(board, 0x3FF6007D, ctypes.byref(ctypes.c_uint32(5000))))  # FRAMEWAIT_MSEC
    check(grabix.imgSnap(board, ctypes.byref(image)))
    check(grabix.imgSessionGetBufferSize(board, ctypes.byref(size)))
    pixels = ctypes.string_at(image, size.value)  # a copy, which outlives the buffer
finally:
    grabix.imgClose(board, 1)

print(f"Took an image of {len(pixels)} bytes.")
