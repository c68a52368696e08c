// Lets a room be a library before it has sources of its own.
