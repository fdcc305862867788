export { default as AppbarHeader } from './AppbarHeader';
export { BackAction } from './BackAction';
export { default as HeaderScrollShadow, HeaderShadowScrollView } from './HeaderScrollShadow';
export { HeaderTitleBlock } from './HeaderTitleBlock';
export { headerLeft, headerRight, type HeaderOptions } from './options';
export { SpokenTitle } from './SpokenTitle';
