#include "engine/render/gl/Context.h"

#include <SDL.h>
#include <X11/Xlib.h>
#include <epoxy/egl.h>
#include <epoxy/gl.h>

#include "engine/core/App.h"
#include "engine/core/Error.h"
#include "engine/core/Log.h"
#include "engine/render/MutedErrorOutput.h"

namespace engine::gl {

namespace {

class Window : public Context {
 public:
  Window(int width, int height, const std::string& title) {
    // What the dock, also on Wayland, and the volume control call the program; else by the name of its file.
    setenv("SDL_VIDEO_X11_WMCLASS", title.c_str(), 0);
    SDL_SetHint(SDL_HINT_APP_NAME, title.c_str());
    // Who plays moves the mouse all the time; the screen of who has left his desk must lock.
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
    // Else some desktops end all their effects while the window is there.
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
    if (!FindDisplay()) {
      throw Error("there is no display");
    }
    // The display ends with the desktop's session, and Xlib then ends the program: the game must save before.
    XSetIOErrorHandler([](Display*) {
      Log::Warning("The display has ended");
      App::Quit();
      App::FinishQuit();
      return 0;
    });
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    _window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                               SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    _context = _window != nullptr ? SDL_GL_CreateContext(_window) : nullptr;
    if (_context == nullptr) {
      const std::string reason = SDL_GetError();
      Close();
      throw Error("there is no OpenGL 3.3: " + reason);
    }
    // The loop keeps the frame rate; waiting for the display too would halve it.
    SDL_GL_SetSwapInterval(0);
    int pixelWidth = width;
    int pixelHeight = height;
    SDL_GL_GetDrawableSize(_window, &pixelWidth, &pixelHeight);
    App::SetScreen(pixelWidth, pixelHeight);
  }
  ~Window() override { Close(); }

  void Show(int width, int height) override {
    int ownWidth = width;
    int ownHeight = height;
    SDL_GL_GetDrawableSize(_window, &ownWidth, &ownHeight);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glBlitFramebuffer(0, 0, width, height, 0, 0, ownWidth, ownHeight, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    SDL_GL_SwapWindow(_window);
  }

 private:
  static bool FindDisplay() {
    const MutedErrorOutput muted;
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
      return false;
    }
    // Drivers that only pretend: nobody would see the window.
    const std::string driver = SDL_GetCurrentVideoDriver();
    return driver != "offscreen" && driver != "dummy";
  }

  void Close() {
    SDL_GL_DeleteContext(_context);
    if (_window != nullptr) {
      SDL_DestroyWindow(_window);
    }
    // The connection to the display stays until the process ends; drivers don't like to be unloaded.
  }

  SDL_Window* _window = nullptr;
  SDL_GLContext _context = nullptr;
};

class Offscreen : public Context {
 public:
  Offscreen() {
    if (epoxy_has_egl_extension(EGL_NO_DISPLAY, "EGL_MESA_platform_surfaceless")) {
      _display = eglGetPlatformDisplayEXT(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
    }
    if (_display == EGL_NO_DISPLAY || eglInitialize(_display, nullptr, nullptr) == EGL_FALSE) {
      throw Error("the graphics driver can't draw without a display");
    }
    eglBindAPI(EGL_OPENGL_API);
    const EGLint wanted[] = {EGL_SURFACE_TYPE, EGL_PBUFFER_BIT, EGL_RENDERABLE_TYPE, EGL_OPENGL_BIT, EGL_NONE};
    const EGLint version[] = {
        EGL_CONTEXT_MAJOR_VERSION,           3,       EGL_CONTEXT_MINOR_VERSION, 3, EGL_CONTEXT_OPENGL_PROFILE_MASK,
        EGL_CONTEXT_OPENGL_CORE_PROFILE_BIT, EGL_NONE};
    EGLConfig config = nullptr;
    EGLint count = 0;
    eglChooseConfig(_display, wanted, &config, 1, &count);
    _context = eglCreateContext(_display, config, EGL_NO_CONTEXT, version);
    if (_context == EGL_NO_CONTEXT || eglMakeCurrent(_display, EGL_NO_SURFACE, EGL_NO_SURFACE, _context) == EGL_FALSE) {
      Close();
      throw Error("there is no OpenGL 3.3");
    }
  }
  ~Offscreen() override { Close(); }
  void Show(int, int) override {}

 private:
  void Close() {
    eglMakeCurrent(_display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
    if (_context != EGL_NO_CONTEXT) {
      eglDestroyContext(_display, _context);
    }
    // The connection itself stays until the process ends: the next one gets the same.
  }

  EGLDisplay _display = EGL_NO_DISPLAY;
  EGLContext _context = EGL_NO_CONTEXT;
};

}  // namespace

std::unique_ptr<Context> OpenWindow(int width, int height, const std::string& title) {
  return std::make_unique<Window>(width, height, title);
}

std::unique_ptr<Context> OpenOffscreen() {
  return std::make_unique<Offscreen>();
}

}  // namespace engine::gl
