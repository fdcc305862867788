// What has to be settled before anything is drawn.

// A wide window on a desk shows the app inside the drawn phone. Tablets and installed apps fill their screen.
if (
  window === window.top &&
  matchMedia('(min-width: 700px)').matches &&
  !matchMedia('(pointer: coarse), (display-mode: standalone)').matches
) {
  location.replace(`/phone/?open=${encodeURIComponent(location.pathname + location.search)}`);
}

// Whoever chose the dark look in a light room, or the other way round, sees no flash of the other one.
// platform/colorScheme keeps the choice here.
const scheme = localStorage.getItem('varnelle.colorScheme');
if (scheme) document.documentElement.dataset.scheme = scheme;
