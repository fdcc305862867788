import { useLayoutEffect, useRef } from 'react';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { useLiveValue } from '@app/utils/liveValue';
import { useCameraHostContext, type ToolName } from './CameraHostContext';
import styles from './CameraToolSwitcher.module.css';

const TOOLS = ['scanner', 'centering'] as const satisfies readonly ToolName[];

interface Props {
  /** The tool that shows this. */
  active: ToolName;
  /** False: the camera can't change hands now. */
  onSelect: (tool: ToolName) => boolean;
}

/** The camera's two tools, in the corner of its picture. */
export function CameraToolSwitcher({ active, onSelect }: Props) {
  const { t } = useTranslation();
  const { tool: current, toolHighlight, highlightTool } = useCameraHostContext();
  const highlight = useLiveValue(toolHighlight);
  const own = useRef<HTMLButtonElement>(null);

  // Each tool has a switcher of its own. Whoever pressed a key at the other one goes on here.
  useLayoutEffect(() => {
    const tab = own.current!;
    if (current === active && tab.ownerDocument.activeElement?.closest('[hidden] [role=tablist]'))
      tab.focus();
  }, [current, active]);

  function select(tool: ToolName) {
    if (tool === active) return;
    // Marks the tool optimistically, before the camera has changed over.
    highlightTool(tool);
    if (!onSelect(tool)) highlightTool(current);
  }

  return (
    <div className={styles.switcher}>
      <div role="tablist" className={styles.tabs}>
        {TOOLS.map((tool) => (
          <Pressable
            key={tool}
            ref={tool === active ? own : undefined}
            role="tab"
            aria-selected={tool === active}
            className={styles.tab}
            data-highlight={tool === highlight ? '' : undefined}
            onPress={() => select(tool)}
          >
            <CustomText numberOfLines={1}>{t(`screens:centering.${tool}Button`)}</CustomText>
          </Pressable>
        ))}
      </div>
    </div>
  );
}
